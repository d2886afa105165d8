/*
 * Checks how the desktop program turns what the system reports into what the game uses: pointer
 * positions, window sizes, languages, proxies, battery charge, settings and sound. Some tests call
 * a calculation directly. Those for input open a window, store an `Input` for it in the shared
 * field, and then send SDL events through `Click`, `Press`, `Type` and `Compose`, which all end in
 * `Send`. The sound tests use `Ear` and `NativeMemory`, whose native callbacks can reach static
 * fields only, so no two objects of either class may be in use at once.
 */
using System.Net;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Fablemarch.Desktop;
using SDL;

namespace Fablemarch.Lobby.Tests;

/// <summary>Calculations of the program for its window, and its sound output.</summary>
public sealed class WindowTests : GameBed
{
    /// <summary>
    /// Null until a test assigns it. `Send` reads from it, so this has to happen before the first
    /// event.
    /// </summary>
    Input input = null!;

    [TestCase(1280, 1f, TestName = "on an ordinary screen")]
    [TestCase(2560, 2f, TestName = "on a dense screen")]
    [TestCase(2560, 1.6f, TestName = "on a dense screen that shows more than the interface")]
    public void Click_reaches_the_place_under_the_pointer(int pixels, float density)
    {
        var window = new Vector2(1280, 720);
        // The third case gives 2560 / 1280 / 1.6 = 1.25, so an interface of 1600 by 900 in a
        // window of 1280 by 720.
        var size = new Vector2(1280, 720) * (pixels / 1280f / density);
        foreach (var part in (Vector2[])[new(0, 0), new(0.25f, 0.75f), new(1, 1)])
        {
            // The pointer counts from the top and the interface from the bottom. In the third case
            // the part (0.25, 0.75) is the pointer position (320, 540) and has to reach (400,
            // 225).
            var reached = Input.ToInterface(part * window, window, pixels, size, density);
            Assert.That(Vector2.Distance(reached, new Vector2(part.X, 1 - part.Y) * size), Is.LessThan(0.01f),
                $"{part}");
        }
    }

    [TestCase(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN)]
    [TestCase(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)]
    public void Window_has_its_size_again_after_it_has_filled_the_screen(SDL_WindowFlags fills)
    {
        var settings = new Settings();
        var shape = new WindowShape(1, 1).Follow(1000, 600, SDL_WindowFlags.SDL_WINDOW_RESIZABLE);
        // The size of the filled screen must not replace 1000 by 600; just the flag that fills it
        // is added. The check below also shows that the flag for a resizable window isn't kept.
        shape.Follow(1920, 1080, fills | SDL_WindowFlags.SDL_WINDOW_RESIZABLE).Keep(settings);
        Assert.That(WindowShape.Of(settings), Is.EqualTo(new WindowShape(1000, 600, fills)));
        // When the window no longer fills the screen, following it must lead back to the shape
        // from before.
        Assert.That(WindowShape.Of(settings).Follow(1000, 600, SDL_WindowFlags.SDL_WINDOW_RESIZABLE),
            Is.EqualTo(shape));
    }

    /// <summary>
    /// One side that is too long is enough to give the size up, and so is an empty size. The
    /// replacement is 85 % of the desktop: 1920 becomes 1632 and 1080 becomes 918.
    /// </summary>
    [TestCase(1000, 600, true)]
    [TestCase(2000, 600, false)]
    [TestCase(1000, 1200, false)]
    [TestCase(0, 0, false)]
    public void Window_keeps_its_saved_size_only_if_it_fits_the_desktop(int width, int height, bool isKept)
    {
        var shape = new WindowShape(width, height).Within(1920, 1080);
        Assert.That(shape, Is.EqualTo(isKept ? new WindowShape(width, height) : new WindowShape(1632, 918)));
    }

    /// <summary>
    /// Null means that the game can't offer the language. Chinese without a country is accepted,
    /// while a region or a script that stands for traditional letters is refused.
    /// </summary>
    [TestCase("es", "MX", "es")]
    [TestCase("zh", "CN", "zh")]
    [TestCase("zh", null, "zh")]
    [TestCase("zh", "TW", null)]
    [TestCase("zh", "Hant_SG", null)]
    public void Traditional_Chinese_is_no_language_of_the_game(string system, string? country, string? language) =>
        Assert.That(DeviceMonitor.Readable(system, country), Is.EqualTo(language));

    [TestCase("http://127.0.0.1:5000", true)]
    [TestCase("http://[::1]:5000", true)]
    [TestCase("http://friend.example:5000", false)]
    public void Only_a_server_on_another_machine_is_reached_through_the_proxy(string server, bool isBypassed)
    {
        var proxy = new LocalProxyBypass(new WebProxy("http://proxy.example:8080"));
        // Both members have to agree: a bypassed server has no proxy address, and another one has.
        Assert.That((proxy.IsBypassed(new(server)), proxy.GetProxy(new(server)) == null),
            Is.EqualTo((isBypassed, isBypassed)));
    }

    [Test]
    public void Dark_screen_shows_the_charge_of_the_battery_while_it_falls()
    {
        int percent = 100;
        // Reads the variable at each call, so a new value in the loop below is a new charge of the
        // battery.
        var monitor = new DeviceMonitor { ReadCharge = () => percent };
        monitor.Watch(Loop.Device);
        var screen = Resources.Load<SceneObject>("BatterySavingModePopup")!.Copy();
        screen.Active = true;
        var side = screen.Part("Left");
        // A bar stands for each full 20 %: 99 gives 4, 40 gives 2 and 7 gives none. A charge of -1
        // stands for no battery and hides the whole display.
        foreach (var (charge, bars) in ((int, int)[])[(100, 5), (99, 4), (40, 2), (7, 0), (-1, 0)])
        {
            percent = charge;
            Loop.Advance(15); // The battery isn't asked in each frame.
            monitor.Update(Loop.Clock.RealNow);
            Frame();
            Assert.That(side.Part("Battery").Active, Is.EqualTo(charge >= 0), $"{charge} %: the battery");
            if (charge < 0) continue;
            Assert.That(side.Part<Label>("BatteryText").Text, Is.EqualTo($"{charge}%"));
            Assert.That(Enumerable.Range(0, 5).Count(i => side.Part($"Battery/BatteryLevelImage/Bar{i}").Active),
                Is.EqualTo(bars), $"{charge} %: bars");
        }
    }

    [Test, Platform("Linux")] // Other systems don't take their language from an environment variable.
    public unsafe void Fatal_message_appears_in_the_language_of_the_system_and_in_English()
    {
        const string Setting = "PATH", Boxes = "zenity"; // The program that can show all letters in a message box.
        string? before = Environment.GetEnvironmentVariable(Setting);
        string spoken = SDL3.SDL_getenv("LANG") ?? "";
        // The English text is read before anything is changed, because each message below has to
        // end with it.
        string english = FatalMessage.Undrawn, folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        // An empty file is enough, since it just has to be found by its name. Its folder becomes
        // the whole search path.
        File.WriteAllText(Path.Combine(folder, Boxes), "");
        Environment.SetEnvironmentVariable(Setting, folder);
        var told = new HashSet<string>();
        foreach (string language in (string[])["es_ES", "ja_JP", "ko_KR", "zh_CN"])
        {
            // SDL keeps an environment of its own, which .NET doesn't change, so the language is
            // set there and the search path through .NET.
            SDL3.SDL_SetEnvironmentVariable(SDL3.SDL_GetEnvironment(), "LANG", $"{language}.UTF-8", true);
            Assert.That(FatalMessage.Undrawn, Does.EndWith($"\n{english}"), language);
            // `Add` returns false for a text that is already in the set, so two languages with the
            // same words fail here.
            Assert.That(told.Add(FatalMessage.Undrawn), $"{language} has words of its own");
        }
        // Both variables belong to the whole process and would change the tests that follow.
        SDL3.SDL_SetEnvironmentVariable(SDL3.SDL_GetEnvironment(), "LANG", spoken, true);
        Environment.SetEnvironmentVariable(Setting, before);
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The advice depends on `isOpen`: with true it ends with the name of the report, with false it
    /// tells the player to unpack the game again.
    /// </summary>
    [Test]
    public void Fatal_message_says_what_the_player_can_do()
    {
        Assert.That(FatalMessage.Explain("fault.txt", isOpen: true), Does.Contain("had to stop").And.EndWith("fault.txt"));
        Assert.That(FatalMessage.Explain("fault.txt", isOpen: false), Does.EndWith("unpack the game again."));
        Assert.That(FatalMessage.Undrawn, Does.EndWith("OpenGL 3.3."));
    }

    [Test]
    public void Settings_of_the_window_are_read_as_they_were_written()
    {
        (string Name, string Value)[] written = [("server", "https://march.example.org/?as=Ada&day=1"),
            ("window", "1000x600"), ("note", " a # b ")];
        var settings = new Settings();
        foreach (var (name, value) in written) settings.Save(name, value);
        SettingsFile.Save(settings);
        // A new object is loaded, so that the values come from the file and not from the memory of
        // the one that saved them.
        SettingsFile.Load(settings = new());
        Assert.That(written.Select(one => settings.Text(one.Name)), Is.EqualTo(written.Select(one => one.Value)));
        settings = new();
        // Added before the file is read. Loading must fill in what is missing and leave this
        // value, although the file has another one.
        settings.Add("window=800x600");
        SettingsFile.Load(settings);
        Assert.That(settings.Text("window"), Is.EqualTo("800x600"), "an option of the command line comes first");
    }

    [Test]
    public void Machine_is_described_and_opens_links()
    {
        var device = new Device { Memory = 0, Language = "" };
        // Remembered to show that `Watch` puts another way to open links in its place.
        var browse = device.Browse;
        new DeviceMonitor().Watch(device);
        Assert.That(device.Memory, Is.InRange(1000, 10_000_000), "megabytes");
        Assert.That(device.Browse, Is.Not.EqualTo(browse));
    }

    [Test]
    public unsafe void Mouse_and_keys_of_the_window_reach_the_interface()
    {
        using var window = GameWindow.Open(new(1280, 720), played: false);
        Ui.Resize(1280, 720);
        input = new Input(window, Ui);
        // In a window of 1280 by 720 the button has its centre at (640, 360), and the field, 50
        // high at the top edge, at (640, 25). The clicks below aim at these points.
        var screen = Loop.Templates.Read("""
            <object name="S"><Canvas/>
              <object name="Button" place="center 50 50"><Image/><Button/></object>
              <object name="Field" place="top 200 50"><Image/><TextInput/><object name="Text" place="fill"><Label/></object></object>
            </object>
            """).Copy();
        Ui.Draw();
        var heard = new List<string>();
        screen.Get<Button>("Button")!.Tapped += () => heard.Add("tap");
        Ui.KeyPressed += key => heard.Add($"{key}");
        Ui.BackPressed += () => heard.Add("back");
        Click(640, 360);
        // The right button must add nothing to the list, which therefore has one "tap".
        Click(640, 360, button: 3);
        Press(SDL_Keycode.SDLK_Z, SDL_Keymod.SDL_KMOD_LCTRL);
        Assert.That(heard, Is.EqualTo(new[] { "tap", "Undo" }));

        Click(640, 25);
        // "Ada" loses its last letter to Backspace and, after Home, its first to Delete, which
        // leaves "d".
        Type("Ada");
        Press(SDL_Keycode.SDLK_BACKSPACE);
        Press(SDL_Keycode.SDLK_HOME);
        Press(SDL_Keycode.SDLK_DELETE);
        Assert.That(screen.Get<TextInput>("Field")!.Text, Is.EqualTo("d"));
        // Everything is selected before each key: copying leaves "d", cutting empties the field,
        // and pasting brings "d" back.
        foreach (var (key, left) in new[] { (SDL_Keycode.SDLK_C, "d"), (SDL_Keycode.SDLK_X, ""),
            (SDL_Keycode.SDLK_V, "d") })
        {
            Press(SDL_Keycode.SDLK_A, SDL_Keymod.SDL_KMOD_LCTRL);
            Press(key, SDL_Keymod.SDL_KMOD_LCTRL);
            Assert.That(screen.Get<TextInput>("Field")!.Text, Is.EqualTo(left), $"{key}");
        }
        // After pasting nothing is selected. Copying or cutting now must not put an empty text on
        // the clipboard.
        foreach (var key in new[] { SDL_Keycode.SDLK_C, SDL_Keycode.SDLK_X }) Press(key, SDL_Keymod.SDL_KMOD_LCTRL);
        Assert.That(SDL3.SDL_GetClipboardText(), Is.EqualTo("d"), "the clipboard, while nothing is selected");
        Type("ance");
        // In "dance" the first arrow goes before the "e", and the second one, with Shift, selects
        // the "c", which the typed "g" replaces.
        Press(SDL_Keycode.SDLK_LEFT);
        Press(SDL_Keycode.SDLK_LEFT, SDL_Keymod.SDL_KMOD_LSHIFT);
        Type("g");
        Assert.That(screen.Get<TextInput>("Field")!.Text, Is.EqualTo("dange"), "Shift and an arrow select a letter");
        // The caret ends behind the last letter again, where the composed letter has to appear.
        Press(SDL_Keycode.SDLK_END);
        Press(SDL_Keycode.SDLK_LEFT);
        Press(SDL_Keycode.SDLK_RIGHT);
        Compose("r");
        SDL_Rect caret;
        // Returns the rectangle that the program has told the system. The middle of its left edge
        // must lie near the end of the text, to the right of the field's centre.
        SDL3.SDL_GetTextInputArea(window.Handle, &caret, null);
        Assert.That(Vector2.Distance(new(caret.x, caret.y + caret.h / 2f), new(670, 25)), Is.LessThan(10),
            "where an input method opens its list: behind the text");
        Assert.That(screen.Get<Label>("Field/Text")!.DisplayedText, Does.StartWith("dange").And.Contain("r"),
            "with the letter that is being composed");
        // An empty composition ends it. The letter was shown in the label but did not become part
        // of the text.
        Compose("");
        Assert.That(screen.Get<TextInput>("Field")!.Text, Is.EqualTo("dange"));
        heard.Clear();
        // The first Escape is used up by the field and not reported. Enter and the second Escape
        // then reach the interface.
        Press(SDL_Keycode.SDLK_ESCAPE);
        Press(SDL_Keycode.SDLK_RETURN);
        Press(SDL_Keycode.SDLK_ESCAPE);
        Assert.That(heard, Is.EqualTo(new[] { "Enter", "back" }), "the first one leaves the field");

        foreach (bool isAway in (bool[])[true, false])
        {
            Send(
                new() { window =
                    new() { type = isAway
                        ? SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED
                        : SDL_EventType.SDL_EVENT_WINDOW_RESTORED } });
            Assert.That(Loop.Device.Away, Is.EqualTo(isAway));
        }
        // F11 and Alt with Enter switch the same state, so the second undoes the first.
        Press(SDL_Keycode.SDLK_F11);
        Assert.That(window.FillsScreen);
        Press(SDL_Keycode.SDLK_RETURN, SDL_Keymod.SDL_KMOD_LALT);
        Assert.That(window.FillsScreen, Is.False);
        Assert.That(Send(new() { type = (uint)SDL_EventType.SDL_EVENT_QUIT }), Is.False, "the game goes on");
    }

    [Test]
    public void Keyboard_has_every_key_of_the_game_and_its_equal_keys_do_the_same()
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        input = new Input(window, Ui);
        var heard = new List<Key>();
        Ui.KeyPressed += heard.Add;
        Ui.BackPressed += () => heard.Add(Key.Back);
        var reached = new HashSet<Key>();
        // F11 is left out because it switches the full screen instead of reaching the interface.
        foreach (var key in Enum.GetValues<SDL_Keycode>().Except([SDL_Keycode.SDLK_F11]))
        {
            reached.UnionWith(Hear(key));
            // Each key is tried alone and with Ctrl, since some keys of the game, such as Undo,
            // are reached by a combination.
            var left = Hear(key, SDL_Keymod.SDL_KMOD_LCTRL);
            reached.UnionWith(left);
            Assert.That(Hear(key, SDL_Keymod.SDL_KMOD_RCTRL), Is.EqualTo(left), $"{key} with the right Ctrl key");
        }
        // No text field is open here, so the key that selects everything is the one that stays
        // unreached.
        Assert.That(Enum.GetValues<Key>().Except(reached), Is.EqualTo(new[] { Key.All }), "only a text field takes it");
        Assert.That(Hear(SDL_Keycode.SDLK_KP_ENTER), Is.EqualTo(Hear(SDL_Keycode.SDLK_RETURN)), "Enter");
        Assert.That(Hear(SDL_Keycode.SDLK_AC_BACK), Is.EqualTo(Hear(SDL_Keycode.SDLK_ESCAPE)), "back");

        Key[] Hear(SDL_Keycode key, SDL_Keymod held = 0)
        {
            heard.Clear();
            Press(key, held);
            // A copy, because the next call empties the shared list while earlier results are
            // still compared.
            return [.. heard];
        }
    }

    [Test]
    public void Wheel_and_pointer_of_the_window_scroll_a_list()
    {
        using var window = GameWindow.Open(new(1280, 720), played: false);
        Ui.Resize(1280, 720);
        input = new Input(window, Ui);
        var list = Loop.Templates.Read("""
            <object name="S"><Canvas/>
              <object name="List" place="center 200 200"><Image/><Mask/><ScrollArea/><object name="Content" place="top 200 900"><Image/></object></object>
            </object>
            """).Copy().Get<ScrollArea>("List")!;
        Ui.Draw();
        // The wheel event carries no position here, so the pointer has to be over the list first.
        Send(new() { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 640, y = 360 } });
        // A negative value turns the wheel towards the user, which moves the list on and makes its
        // offset larger.
        Send(new() { wheel = new() { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = -2 } });
        Seconds(1);
        float turned = list.Offset.Y;
        Assert.That(turned, Is.GreaterThan(50));
        Send(
            new() { button =
                new() { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, button = 1, x = 640, y = 360 } });
        // Moves the held pointer by 40 in steps of 10, which lowers the offset by as much. The
        // tolerance of 11 leaves room for one step that doesn't count.
        for (int y = 360; y <= 400; y += 10)
            Send(new() { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = 640, y = y } });
        Assert.That(list.Offset.Y, Is.EqualTo(turned - 40).Within(11), "the list follows the pointer down");
    }

    [Test]
    public void Sounds_leave_no_memory_behind()
    {
        const int Sounds = 30;
        using var output = new AudioOutput(Loop, unheard: true);
        Play(); // The first sounds create streams that are used again.
        using (new NativeMemory())
        {
            Play();
            // Fewer pieces than sounds means that not even one piece per sound is left behind. A
            // few may remain for other reasons.
            Assert.That(NativeMemory.Pieces, Is.LessThan(Sounds));
        }

        // The output is updated after the start and after the stop, so that it notices both for
        // each sound.
        void Play()
        {
            for (int i = 0; i < Sounds; i++)
            {
                var sound = Loop.Sounds.Play("sounds/effects/page_turn")!.Value;
                output.Update();
                sound.Stop();
                output.Update();
            }
        }
    }

    [Test]
    public void Sounds_are_heard_at_their_volume_music_again_and_again_and_nothing_after_their_end()
    {
        const string File = "sounds/effects/button_touch";
        const float Rest = 0.1f; // Seconds in which the device plays what it has already received.
        using var output = new AudioOutput(Loop, unheard: true);
        using var ear = new Ear(output.Device);
        // The loudest sample at full volume is the measure for the others: at volume 0.25 the
        // ratio must lie between 0.24 and 0.26.
        float loud = Play(1);
        // Most sounds follow one of the same volume, and use its stream again.
        foreach (float volume in (float[])[0.25f, 0.25f, 1, 1, 0.5f])
            Assert.That(Play(volume) / loud, Is.EqualTo(volume).Within(0.01f));

        var music = Loop.Sounds.Play(File, loops: true)!.Value;
        // Passes the first two rounds. `Hear` then begins a new measurement, so what it finds next
        // belongs to the third.
        Hear(2 * music.Length);
        Hear(music.Length);
        Assert.That(Ear.Loudest, Is.GreaterThan(0), "the third time");
        // No `Update` runs in this second, so what is heard was handed over in advance. It has to
        // last more than 0.6 seconds.
        Ear.Begin();
        while (Ear.Seconds < 1) Thread.Sleep(1); // The game loads a scene.
        Assert.That(Ear.HeardUntil, Is.GreaterThan(0.6f), "seconds of music without a frame");
        music.Stop();
        // Lets the device play out what it already has. The next call measures afresh, so this
        // rest doesn't count as sound after the end.
        Hear(Rest);
        Hear(music.Length);
        Assert.That(Ear.Loudest, Is.Zero, "after the end");

        float Play(float volume)
        {
            var sound = Loop.Sounds.Play(File, volume)!.Value;
            Hear(seconds: 0.5f); // Longer than the sound, which may begin late.
            // Read before the next `Hear`, which sets it back to zero.
            float loudest = Ear.Loudest;
            sound.Stop();
            Hear(Rest);
            return loudest;
        }

        // Counts the time that the device has played, because a busy machine delivers late.
        void Hear(float seconds)
        {
            Ear.Begin();
            while (Ear.Seconds < seconds)
            {
                output.Update();
                Thread.Sleep(1);
            }
        }
    }

    /// <summary>
    /// Sends the press and the release as separate events, each read before the next is sent.
    /// </summary>
    void Click(float x, float y, byte button = 1)
    {
        foreach (var type in (SDL_EventType[])[SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN,
            SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP])
            Send(new() { button = new() { type = type, button = button, x = x, y = y } });
    }

    /// <summary>
    /// Sends no release of the key; the tests rely on the press alone.
    /// </summary>
    void Press(SDL_Keycode key, SDL_Keymod held = 0) =>
        Send(new() { key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, key = key, mod = held } });

    /// <summary>
    /// SDL expects UTF-8 that ends with a zero byte. The event holds just a pointer, which stays
    /// valid because `Send` also reads the event before the array is released.
    /// </summary>
    unsafe void Type(string text)
    {
        fixed (byte* letters = Encoding.UTF8.GetBytes($"{text}\0"))
            Send(new() { text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = letters } });
    }

    /// <summary>
    /// Differs from `Type` in the kind of event: the text is a preview from an input method and not
    /// yet entered.
    /// </summary>
    unsafe void Compose(string text)
    {
        fixed (byte* letters = Encoding.UTF8.GetBytes($"{text}\0"))
            Send(new() { edit = new() { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = letters } });
    }

    /// <summary>
    /// SDL copies the event into its queue, and `Read` fetches it at once. The result is false when
    /// the game should end.
    /// </summary>
    unsafe bool Send(SDL_Event happened)
    {
        SDL3.SDL_PushEvent(&happened);
        return input.Read();
    }

    /// <summary>Listens to what a sound device plays.</summary>
    sealed unsafe class Ear : IDisposable
    {
        /// <summary>
        /// Static because the callback gets no object, and volatile because SDL calls it on its
        /// sound thread while the test reads the values.
        /// </summary>
        static volatile float loudest, seconds, heardUntil;
        readonly SDL_AudioDeviceID device;

        public Ear(SDL_AudioDeviceID device)
        {
            this.device = device;
            // The callback receives the samples after all streams of the device have been mixed,
            // so it hears the sum of what plays.
            SDL3.SDL_SetAudioPostmixCallback(device, &Listen, 0);
        }

        /// <summary>Largest amplitude since <see cref="Begin"/>.</summary>
        public static float Loudest => loudest;

        /// <summary>
        /// Length of the sound that the device has processed since `Begin`, silence included. It
        /// goes on even if nothing plays.
        /// </summary>
        public static float Seconds => seconds;

        /// <summary>Seconds from <see cref="Begin"/> until the last sound.</summary>
        public static float HeardUntil => heardUntil;

        public static void Begin()
        {
            (loudest, seconds) = (0, 0);
            heardUntil = 0;
        }

        /// <summary>
        /// Has to run while the device still exists. The test declares the ear after the output, so
        /// it is disposed first.
        /// </summary>
        public void Dispose() => SDL3.SDL_SetAudioPostmixCallback(device, null, 0);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void Listen(nint unused, SDL_AudioSpec* shape, float* samples, int bytes)
        {
            int count = bytes / sizeof(float);
            var heard = new ReadOnlySpan<float>(samples, count);
            foreach (float sample in heard) loudest = MathF.Max(loudest, MathF.Abs(sample));
            // 4096 bytes are 1024 samples; with 2 channels at 48000 Hz they last 1024 / 2 / 48000,
            // about 0.011 seconds. Without the conversion to float the division of whole numbers
            // would give 0.
            seconds += (float)count / shape->channels / shape->freq;
            // Marks the end of the block that holds the sound, so the value may be late by up to
            // one block.
            if (heard.ContainsAnyExcept(0)) heardUntil = seconds;
        }
    }

    /// <summary>
    /// Counts the pieces of memory that the library for window and sound has taken and not given back since this object
    /// was created.
    /// </summary>
    sealed unsafe class NativeMemory : IDisposable
    {
        /// <summary>
        /// The functions that SDL used before. The counting ones pass each call on to them, so a
        /// piece can be given back after the counting has ended.
        /// </summary>
        static delegate* unmanaged[Cdecl]<nuint, nint> take;
        static delegate* unmanaged[Cdecl]<nuint, nuint, nint> takeEmpty;
        static delegate* unmanaged[Cdecl]<nint, nuint, nint> resize;
        static delegate* unmanaged[Cdecl]<nint, void> give;
        static int pieces;

        public NativeMemory()
        {
            pieces = 0;
            // The old functions have to be stored before the new ones are set, because the new
            // ones call them. `fixed` supplies the addresses of the static fields.
            fixed (delegate* unmanaged[Cdecl]<nuint, nint>* first = &take)
            fixed (delegate* unmanaged[Cdecl]<nuint, nuint, nint>* second = &takeEmpty)
            fixed (delegate* unmanaged[Cdecl]<nint, nuint, nint>* third = &resize)
            fixed (delegate* unmanaged[Cdecl]<nint, void>* fourth = &give)
                SDL3.SDL_GetMemoryFunctions(first, second, third, fourth);
            SDL3.SDL_SetMemoryFunctions(&Take, &TakeEmpty, &Resize, &Give);
        }

        /// <summary>
        /// May fall below zero, since pieces taken before the counting also count when they are
        /// given back.
        /// </summary>
        public static int Pieces => pieces;

        public void Dispose() => SDL3.SDL_SetMemoryFunctions(take, takeEmpty, resize, give);

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static nint Take(nuint size)
        {
            // SDL may ask for memory on several threads at once, and a plain increment could lose
            // a count.
            Interlocked.Increment(ref pieces);
            return take(size);
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static nint TakeEmpty(nuint count, nuint size)
        {
            // One piece, however many elements it has room for.
            Interlocked.Increment(ref pieces);
            return takeEmpty(count, size);
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static nint Resize(nint piece, nuint size)
        {
            // Resizing nothing takes a new piece, as in the C library. Otherwise an existing piece
            // changes its size or place, and the count stays.
            if (piece == 0) Interlocked.Increment(ref pieces);
            return resize(piece, size);
        }

        [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
        static void Give(nint piece)
        {
            // Giving back a null pointer is allowed and does nothing, so it must not lower the
            // count.
            if (piece != 0) Interlocked.Decrement(ref pieces);
            give(piece);
        }
    }
}
