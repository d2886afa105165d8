/*
 * Looks up the addresses of the OpenGL functions once, in the constructor, and calls them through
 * function pointers. The names in Call are both the list to load and the indices into the table of
 * addresses, so a wrapper casts its entry to the native signature and passes its arguments on.
 * Most calls act on what is currently bound or in use, so Bind methods and UseProgram must run
 * before the calls that rely on them. BindFramebuffer departs from plain OpenGL by redirecting 0
 * to Screen. OpenGL's error state isn't read here: callers ask for compile and link results
 * through GetShader and GetProgram.
 */
using System.Runtime.InteropServices;
using System.Text;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>
/// Bindings for the OpenGL 3.3 functions that the game uses, under their usual names. PERF: a library with all of
/// OpenGL takes 5 MB.
/// </summary>
sealed unsafe class GL
{
    /// <summary>A value for <see cref="TexParameter"/>, named as in OpenGL.</summary>
    public const int Linear = 0x2601, LinearMipmapNearest = 0x2701, LinearMipmapLinear = 0x2703, ClampToEdge = 0x812F;

    /// <summary>
    /// The entries carry no type. Each call casts its entry to a signature that the compiler can't
    /// check, so parameter sizes and order must match the native function exactly.
    /// </summary>
    readonly nint[] at; // Addresses of the functions, in the order of Call.

    /// <summary>
    /// Loads the functions. Needs a window with an OpenGL context, and throws if a function is missing.
    /// </summary>
    public GL()
    {
        // GetNames sorts by value, and no member of Call sets its own value, so name i belongs to
        // value i. For example, AttachShader is 1, and at[1] holds the address of glAttachShader.
        string[] names = Enum.GetNames<Call>();
        at = new nint[names.Length];
        for (int i = 0; i < at.Length; i++)
        {
            at[i] = SDL_GL_GetProcAddress("gl" + names[i]);
            // Stopping here names the missing function. Otherwise the first use of the entry would
            // jump to address 0 and end the process.
            if (at[i] == 0) throw new InvalidOperationException($"No OpenGL 3.3: gl{names[i]} is missing.");
        }
    }

    /// <summary>
    /// Each member is the exact OpenGL name without "gl", including suffixes that the public
    /// methods drop, such as TexParameteri and Uniform1i. A new member is loaded without further
    /// code, but a misspelt one makes the constructor throw. The order is free as long as no values
    /// are assigned.
    /// </summary>
    enum Call
    {
        ActiveTexture, AttachShader, BindBuffer, BindFramebuffer, BindRenderbuffer, BindTexture, BindVertexArray,
        BlendColor, BlendFunc, BlendFuncSeparate,
        BlitFramebuffer, BufferData, Clear, ClearColor, ColorMask, CompileShader, CreateProgram, CreateShader,
        DeleteBuffers, DeleteFramebuffers,
        DeleteRenderbuffers, DeleteShader, DeleteTextures, DeleteVertexArrays, DepthFunc, DepthMask, DetachShader,
        Disable, DrawArrays, DrawElements,
        DrawElementsBaseVertex, Enable, EnableVertexAttribArray, Finish, FramebufferRenderbuffer, FramebufferTexture2D,
        FramebufferTextureLayer, GenBuffers,
        GenerateMipmap, GenFramebuffers, GenRenderbuffers, GenTextures, GenVertexArrays, GetActiveUniform, GetIntegerv,
        GetProgramInfoLog, GetProgramiv,
        GetShaderInfoLog, GetShaderiv, GetString, GetUniformLocation, LinkProgram, MultiDrawElements, PixelStorei,
        ReadPixels, RenderbufferStorageMultisample,
        Scissor, ShaderSource, TexImage2D, TexImage3D, TexParameteri, TexSubImage3D, Uniform1i, Uniform2f, Uniform4f,
        UniformMatrix4fv, UseProgram,
        VertexAttribPointer, Viewport,
    }

    /// <summary>
    /// The driver owns the returned text, so it is copied into a .NET string and not freed.
    /// </summary>
    public string Renderer =>
        Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)at[(int)Call.GetString])(0x1F01))!;

    // States, and how pixels are mixed with those behind them.

    public void Enable(EnableCap what) => ((delegate* unmanaged<EnableCap, void>)at[(int)Call.Enable])(what);

    public void Disable(EnableCap what) => ((delegate* unmanaged<EnableCap, void>)at[(int)Call.Disable])(what);

    /// <summary>
    /// Sets the constant that ConstantAlpha and OneMinusConstantAlpha refer to. Other blending
    /// factors ignore it.
    /// </summary>
    public void BlendColor(float red, float green, float blue, float alpha) =>
        ((delegate* unmanaged<float, float, float, float, void>)at[(int)Call.BlendColor])(red, green, blue, alpha);

    /// <summary>
    /// The result is the new colour times source plus the existing colour times target, while Blend
    /// is enabled. With One and OneMinusSrcAlpha, a premultiplied 0.5 of alpha 0.5 over 0.2 gives
    /// 0.5 + 0.2 * 0.5 = 0.6.
    /// </summary>
    public void BlendFunc(BlendingFactor source, BlendingFactor target) =>
        ((delegate* unmanaged<BlendingFactor, BlendingFactor, void>)at[(int)Call.BlendFunc])(source, target);

    /// <summary>
    /// Like BlendFunc, but alpha gets its own factors, so the target's alpha can be kept or built
    /// up independently of the colours.
    /// </summary>
    public void BlendFuncSeparate(BlendingFactor source, BlendingFactor target, BlendingFactor sourceAlpha,
        BlendingFactor targetAlpha) =>
        ((delegate* unmanaged<BlendingFactor, BlendingFactor, BlendingFactor, BlendingFactor, void>)at[(int)Call.BlendFuncSeparate])(
            source, target, sourceAlpha, targetAlpha);

    /// <summary>
    /// Also limits Clear: a channel that is switched off here keeps its old value when the colour
    /// buffer is cleared.
    /// </summary>
    public void ColorMask(bool red, bool green, bool blue, bool alpha) =>
        ((delegate* unmanaged<byte, byte, byte, byte, void>)at[(int)Call.ColorMask])(Byte(red), Byte(green), Byte(blue),
            Byte(alpha));

    public void DepthFunc(DepthFunction which) =>
        ((delegate* unmanaged<DepthFunction, void>)at[(int)Call.DepthFunc])(which);

    /// <summary>
    /// Must be true when Clear is to reset the depth buffer, because the mask applies to clearing
    /// too.
    /// </summary>
    public void DepthMask(bool written) => ((delegate* unmanaged<byte, void>)at[(int)Call.DepthMask])(Byte(written));

    // Where it draws.

    public (int X, int Y, int Width, int Height) GetViewport()
    {
        (int, int, int, int) box;
        ((delegate* unmanaged<int, void*, void>)at[(int)Call.GetIntegerv])(0x0BA2, &box);
        return box;
    }

    /// <summary>
    /// Coordinates are in pixels from the bottom left corner. This scales what is drawn but doesn't
    /// restrict Clear; only the scissor box does that.
    /// </summary>
    public void Viewport(int x, int y, int width, int height) =>
        ((delegate* unmanaged<int, int, int, int, void>)at[(int)Call.Viewport])(x, y, width, height);

    /// <summary>
    /// Has an effect only while ScissorTest is enabled, and then cuts off Clear and BlitFramebuffer
    /// as well as drawing. Y counts from the bottom.
    /// </summary>
    public void Scissor(int x, int y, int width, int height) =>
        ((delegate* unmanaged<int, int, int, int, void>)at[(int)Call.Scissor])(x, y, width, height);

    /// <summary>
    /// Only stores the colour; the next Clear with ColorBufferBit uses it.
    /// </summary>
    public void ClearColor(float red, float green, float blue, float alpha) =>
        ((delegate* unmanaged<float, float, float, float, void>)at[(int)Call.ClearColor])(red, green, blue, alpha);

    public void Clear(ClearBufferMask what) => ((delegate* unmanaged<ClearBufferMask, void>)at[(int)Call.Clear])(what);

    public uint GenFramebuffer() => Gen(Call.GenFramebuffers);

    /// <summary>
    /// Deleting the bound framebuffer makes OpenGL bind its own 0, which is the window and not
    /// Screen. Call BindFramebuffer with 0 afterwards to draw to Screen again.
    /// </summary>
    public void DeleteFramebuffer(uint framebuffer) => Delete(Call.DeleteFramebuffers, framebuffer);

    /// <summary>
    /// Framebuffer that is drawn to in place of the window. 0 stands for the window itself.
    /// </summary>
    public uint Screen { get; set; }

    /// <summary>Selects what is drawn to. 0 stands for <see cref="Screen"/>.</summary>
    public void BindFramebuffer(FramebufferTarget target, uint framebuffer) =>
        ((delegate* unmanaged<FramebufferTarget, uint, void>)at[(int)Call.BindFramebuffer])(target,
            framebuffer == 0 ? Screen : framebuffer);

    /// <summary>
    /// Copies from the framebuffer bound as ReadFramebuffer to the one bound as DrawFramebuffer.
    /// The rectangles are given by their edges, not by sizes. Depth can be copied only with the
    /// Nearest filter, and a multisampled source needs rectangles of equal size.
    /// </summary>
    public void BlitFramebuffer(int left, int bottom, int right, int top, int toLeft, int toBottom, int toRight,
        int toTop, ClearBufferMask what, BlitFramebufferFilter filter) =>
        ((delegate* unmanaged<int, int, int, int, int, int, int, int, ClearBufferMask, BlitFramebufferFilter, void>)at[(int)Call.BlitFramebuffer])(
            left, bottom, right, top, toLeft, toBottom, toRight, toTop, what, filter);

    /// <summary>
    /// Attaches to the framebuffer now bound to the target, so bind that one first. Texture 0
    /// detaches what was there.
    /// </summary>
    public void FramebufferTexture2D(FramebufferTarget target, FramebufferAttachment place, TextureTarget kind,
        uint texture, int level) =>
        ((delegate* unmanaged<FramebufferTarget, FramebufferAttachment, TextureTarget, uint, int, void>)at[(int)Call.FramebufferTexture2D])(
            target, place, kind, texture, level);

    /// <summary>
    /// Attaches a single layer of an array texture, so that drawing changes this layer and leaves
    /// the others alone.
    /// </summary>
    public void FramebufferTextureLayer(FramebufferTarget target, FramebufferAttachment place, uint texture, int level,
        int layer) =>
        ((delegate* unmanaged<FramebufferTarget, FramebufferAttachment, uint, int, int, void>)at[(int)Call.FramebufferTextureLayer])(
            target, place, texture, level, layer);

    public uint GenRenderbuffer() => Gen(Call.GenRenderbuffers);

    public void DeleteRenderbuffer(uint renderbuffer) => Delete(Call.DeleteRenderbuffers, renderbuffer);

    public void BindRenderbuffer(RenderbufferTarget target, uint renderbuffer) =>
        ((delegate* unmanaged<RenderbufferTarget, uint, void>)at[(int)Call.BindRenderbuffer])(target, renderbuffer);

    /// <summary>
    /// Allocates memory for the bound renderbuffer and discards its former content. All attachments
    /// of a framebuffer need the same number of samples, or it is incomplete and can't be drawn to.
    /// </summary>
    public void RenderbufferStorageMultisample(RenderbufferTarget target, int samples, InternalFormat format, int width,
        int height) =>
        ((delegate* unmanaged<RenderbufferTarget, int, InternalFormat, int, int, void>)at[(int)Call.RenderbufferStorageMultisample])(
            target, samples, format, width, height);

    public void FramebufferRenderbuffer(FramebufferTarget target, FramebufferAttachment place, RenderbufferTarget kind,
        uint renderbuffer) =>
        ((delegate* unmanaged<FramebufferTarget, FramebufferAttachment, RenderbufferTarget, uint, void>)at[(int)Call.FramebufferRenderbuffer])(
            target, place, kind, renderbuffer);

    public void PixelStore(PixelStoreParameter what, int value) =>
        ((delegate* unmanaged<PixelStoreParameter, int, void>)at[(int)Call.PixelStorei])(what, value);

    /// <summary>
    /// Reads from the framebuffer bound as ReadFramebuffer, bottom row first. The span must hold
    /// all rows with their padding, since its length isn't passed on. With OpenGL's default
    /// PackAlignment of 4, a row of 3 Rgb pixels takes 12 bytes instead of 9.
    /// </summary>
    public void ReadPixels(int x, int y, int width, int height, PixelFormat format, PixelType type, Span<byte> pixels)
    {
        fixed (byte* to = pixels)
            ((delegate* unmanaged<int, int, int, int, PixelFormat, PixelType, byte*, void>)at[(int)Call.ReadPixels])(x,
                y, width, height, format, type, to);
    }

    /// <summary>
    /// Blocks until the graphics card has carried out all earlier commands, so it costs time in a
    /// frame.
    /// </summary>
    public void Finish() => ((delegate* unmanaged<void>)at[(int)Call.Finish])();

    // Textures.

    public uint GenTexture() => Gen(Call.GenTextures);

    public void DeleteTexture(uint texture) => Delete(Call.DeleteTextures, texture);

    /// <param name="unit">Number of the texture unit, from 0.</param>
    public void ActiveTexture(int unit) => ((delegate* unmanaged<int, void>)at[(int)Call.ActiveTexture])(0x84C0 + unit);

    /// <summary>
    /// Binds to the unit last chosen by ActiveTexture, so choose the unit first.
    /// </summary>
    public void BindTexture(TextureTarget target, uint texture) =>
        ((delegate* unmanaged<TextureTarget, uint, void>)at[(int)Call.BindTexture])(target, texture);

    public void TexParameter(TextureTarget target, TextureParameterName name, int value) =>
        ((delegate* unmanaged<TextureTarget, TextureParameterName, int, void>)at[(int)Call.TexParameteri])(target, name,
            value);

    /// <summary>
    /// Replaces the whole level of the bound texture. Null pixels reserve the memory and leave its
    /// content undefined. The border must be 0.
    /// </summary>
    public void TexImage2D(TextureTarget target, int level, InternalFormat kept, int width, int height, int border,
        PixelFormat format, PixelType type, void* pixels) =>
        ((delegate* unmanaged<TextureTarget, int, InternalFormat, int, int, int, PixelFormat, PixelType, void*, void>)at[(int)Call.TexImage2D])(
            target, level, kept, width, height, border, format, type, pixels);

    /// <summary>
    /// For a Texture2DArray, depth is the number of layers, which stays the same at each mipmap
    /// level while width and height halve.
    /// </summary>
    public void TexImage3D(TextureTarget target, int level, InternalFormat kept, int width, int height, int depth,
        int border, PixelFormat format, PixelType type, void* pixels) =>
        ((delegate* unmanaged<TextureTarget, int, InternalFormat, int, int, int, int, PixelFormat, PixelType, void*, void>)at[(int)Call.TexImage3D])(
            target, level, kept, width, height, depth, border, format, type, pixels);

    /// <summary>
    /// Overwrites a box within memory that TexImage3D has reserved. For an array texture, z is the
    /// first layer and depth the number of layers.
    /// </summary>
    public void TexSubImage3D(TextureTarget target, int level, int x, int y, int z, int width, int height, int depth,
        PixelFormat format, PixelType type, void* pixels) =>
        ((delegate* unmanaged<TextureTarget, int, int, int, int, int, int, int, PixelFormat, PixelType, void*, void>)at[(int)Call.TexSubImage3D])(
            target, level, x, y, z, width, height, depth, format, type, pixels);

    /// <summary>
    /// Derives the smaller levels from the base level, so call it after the pixels are there, and
    /// again when they change.
    /// </summary>
    public void GenerateMipmap(TextureTarget target) =>
        ((delegate* unmanaged<TextureTarget, void>)at[(int)Call.GenerateMipmap])(target);

    // Vertices, and drawing them.

    public uint GenBuffer() => Gen(Call.GenBuffers);

    public void DeleteBuffer(uint buffer) => Delete(Call.DeleteBuffers, buffer);

    /// <summary>
    /// An ElementArrayBuffer is remembered by the bound vertex array, so bind the array first. An
    /// ArrayBuffer isn't; VertexAttribPointer records it instead.
    /// </summary>
    public void BindBuffer(BufferTarget target, uint buffer) =>
        ((delegate* unmanaged<BufferTarget, uint, void>)at[(int)Call.BindBuffer])(target, buffer);

    /// <param name="size">Size in bytes.</param>
    public void BufferData(BufferTarget target, nint size, void* data, BufferUsage usage) =>
        ((delegate* unmanaged<BufferTarget, nint, void*, BufferUsage, void>)at[(int)Call.BufferData])(target, size,
            data, usage);

    public uint GenVertexArray() => Gen(Call.GenVertexArrays);

    public void DeleteVertexArray(uint array) => Delete(Call.DeleteVertexArrays, array);

    public void BindVertexArray(uint array) => ((delegate* unmanaged<uint, void>)at[(int)Call.BindVertexArray])(array);

    public void EnableVertexAttribArray(uint place) =>
        ((delegate* unmanaged<uint, void>)at[(int)Call.EnableVertexAttribArray])(place);

    /// <summary>
    /// Records the buffer now bound as ArrayBuffer in the bound vertex array, so both must be bound
    /// before. Stride and offset are in bytes. If normalized, an UnsignedByte of 255 reaches the
    /// shader as 1.0, otherwise as 255.0.
    /// </summary>
    public void VertexAttribPointer(uint place, int count, VertexAttribPointerType type, bool normalized, int stride,
        nint offset) =>
        ((delegate* unmanaged<uint, int, VertexAttribPointerType, byte, int, nint, void>)at[(int)Call.VertexAttribPointer])(
            place, count, type, Byte(normalized), stride, offset);

    public void DrawArrays(PrimitiveType what, int first, int count) =>
        ((delegate* unmanaged<PrimitiveType, int, int, void>)at[(int)Call.DrawArrays])(what, first, count);

    /// <summary>Draws triangles by the indices of their corners.</summary>
    /// <param name="start">Where the triangles begin among the indices, in bytes.</param>
    public void DrawElements(PrimitiveType what, int count, DrawElementsType type, nint start) =>
        ((delegate* unmanaged<PrimitiveType, int, DrawElementsType, nint, void>)at[(int)Call.DrawElements])(what, count,
            type, start);

    /// <summary>
    /// Adds corner to each index after reading it: index 3 with corner 100 selects vertex 103.
    /// Short indices can thus reach vertices beyond 65,535, and one index list serves several
    /// meshes in a buffer.
    /// </summary>
    public void DrawElementsBaseVertex(PrimitiveType what, int count, DrawElementsType type, nint start, int corner) =>
        ((delegate* unmanaged<PrimitiveType, int, DrawElementsType, nint, int, void>)at[(int)Call.DrawElementsBaseVertex])(what, count, type, start, corner);

    /// <summary>
    /// Draws several ranges of indices in one call. Both spans need the same length, as only that
    /// of counts is passed. Starts are in bytes: with UnsignedInt, counts 6 and 12 with starts 0
    /// and 24 draw indices 0 to 5 and 6 to 17.
    /// </summary>
    public void MultiDrawElements(PrimitiveType what, ReadOnlySpan<int> counts, DrawElementsType type,
        ReadOnlySpan<nint> starts)
    {
        fixed (int* count = counts)
        fixed (nint* start = starts)
            ((delegate* unmanaged<PrimitiveType, int*, DrawElementsType, nint*, int, void>)at[(int)Call.MultiDrawElements])(
                what, count, type, start, counts.Length);
    }

    // Programs.

    public uint CreateShader(ShaderType type) =>
        ((delegate* unmanaged<ShaderType, uint>)at[(int)Call.CreateShader])(type);

    /// <summary>
    /// A shader that is still attached to a program is only marked, and goes away once DetachShader
    /// releases it.
    /// </summary>
    public void DeleteShader(uint shader) => ((delegate* unmanaged<uint, void>)at[(int)Call.DeleteShader])(shader);

    public void ShaderSource(uint shader, string text)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(text);
        // Counts bytes, not characters: "é" takes two. With the length given, the text needs no
        // zero at its end.
        int length = bytes.Length;
        fixed (byte* from = bytes)
            ((delegate* unmanaged<uint, int, byte**, int*, void>)at[(int)Call.ShaderSource])(shader, 1, &from, &length);
    }

    /// <summary>
    /// Raises no exception for faulty source. Ask GetShader for CompileStatus, where 0 means
    /// failure, and GetShaderInfoLog for the reason.
    /// </summary>
    public void CompileShader(uint shader) => ((delegate* unmanaged<uint, void>)at[(int)Call.CompileShader])(shader);

    public int GetShader(uint shader, ShaderParameterName what) => Get(Call.GetShaderiv, shader, (int)what);

    public string GetShaderInfoLog(uint shader) => InfoLog(Call.GetShaderInfoLog, shader);

    public uint CreateProgram() => ((delegate* unmanaged<uint>)at[(int)Call.CreateProgram])();

    public void AttachShader(uint program, uint shader) =>
        ((delegate* unmanaged<uint, uint, void>)at[(int)Call.AttachShader])(program, shader);

    public void DetachShader(uint program, uint shader) =>
        ((delegate* unmanaged<uint, uint, void>)at[(int)Call.DetachShader])(program, shader);

    /// <summary>
    /// Reports failure only through GetProgram with LinkStatus. Uniform locations are valid after
    /// linking, and linking again may change them.
    /// </summary>
    public void LinkProgram(uint program) => ((delegate* unmanaged<uint, void>)at[(int)Call.LinkProgram])(program);

    public int GetProgram(uint program, ProgramParameterName what) => Get(Call.GetProgramiv, program, (int)what);

    public string GetProgramInfoLog(uint program) => InfoLog(Call.GetProgramInfoLog, program);

    public void UseProgram(uint program) => ((delegate* unmanaged<uint, void>)at[(int)Call.UseProgram])(program);

    /// <summary>
    /// Indices run from 0 to one less than the ActiveUniforms of GetProgram. The name of an array
    /// ends in "[0]".
    /// </summary>
    public string GetActiveUniform(uint program, uint index)
    {
        const int MaxNameBytes = 64; // Space for the name of a shader's variable.
        byte* name = stackalloc byte[MaxNameBytes];
        int length, size, type;
        ((delegate* unmanaged<uint, uint, int, int*, int*, int*, byte*, void>)at[(int)Call.GetActiveUniform])(
            program, index, MaxNameBytes, &length, &size, &type, name);
        // The length leaves out the closing zero, which takes one of the 64 bytes, so names are
        // cut after 63.
        return Encoding.UTF8.GetString(name, length);
    }

    public int GetUniformLocation(uint program, string name)
    {
        // The zero marks the end, since no length is passed. An unknown or unused name gives -1,
        // which the Uniform calls silently ignore.
        fixed (byte* text = Encoding.UTF8.GetBytes(name + '\0'))
            return ((delegate* unmanaged<uint, byte*, int>)at[(int)Call.GetUniformLocation])(program, text);
    }

    /// <summary>
    /// Uniform calls change the program chosen by UseProgram, which keeps the values until they are
    /// set again.
    /// </summary>
    public void Uniform1(int place, int x) => ((delegate* unmanaged<int, int, void>)at[(int)Call.Uniform1i])(place, x);

    public void Uniform2(int place, float x, float y) =>
        ((delegate* unmanaged<int, float, float, void>)at[(int)Call.Uniform2f])(place, x, y);

    public void Uniform4(int place, float x, float y, float z, float w) =>
        ((delegate* unmanaged<int, float, float, float, float, void>)at[(int)Call.Uniform4f])(place, x, y, z, w);

    public void UniformMatrix4(int place, in Matrix4x4 value)
    {
        // The 0 means that OpenGL doesn't transpose. Matrix4x4 stores rows and OpenGL reads
        // columns, so the translation in M41 to M43 becomes the fourth column, as needed for
        // matrix times vector in the shader.
        fixed (Matrix4x4* from = &value)
            ((delegate* unmanaged<int, int, byte, Matrix4x4*, void>)at[(int)Call.UniformMatrix4fv])(place, 1, 0, from);
    }

    /// <summary>
    /// Frees the memory of the shader compiler: 7 MB without a graphics card. Some older drivers lack this function.
    /// </summary>
    public static void ReleaseShaderCompiler()
    {
        // Looked up here and not through Call, because the constructor would reject a driver
        // without it.
        if (SDL_GL_ExtensionSupported("GL_ARB_ES2_compatibility"))
            ((delegate* unmanaged<void>)SDL_GL_GetProcAddress("glReleaseShaderCompiler"))();
    }

    /// <summary>
    /// Fits the OpenGL functions that take a count and an array to fill; a count of 1 lets a local
    /// variable serve as the array.
    /// </summary>
    uint Gen(Call kind)
    {
        uint made;
        ((delegate* unmanaged<int, uint*, void>)at[(int)kind])(1, &made);
        return made;
    }

    /// <summary>
    /// Counterpart of Gen: the parameter itself serves as an array of one. OpenGL ignores 0.
    /// </summary>
    void Delete(Call kind, uint made) => ((delegate* unmanaged<int, uint*, void>)at[(int)kind])(1, &made);

    /// <summary>
    /// Has room for one number, so it suits only queries that return a single value.
    /// </summary>
    int Get(Call kind, uint of, int what)
    {
        int value;
        ((delegate* unmanaged<uint, int, int*, void>)at[(int)kind])(of, what, &value);
        return value;
    }

    string InfoLog(Call kind, uint of)
    {
        const int MaxLogBytes = 4096; // Only the beginning of a longer text is returned.
        byte* text = stackalloc byte[MaxLogBytes];
        int length;
        ((delegate* unmanaged<uint, int, int*, byte*, void>)at[(int)kind])(of, MaxLogBytes, &length, text);
        // At most 4095 bytes arrive, as the closing zero needs one. An empty log gives an empty
        // string.
        return Encoding.UTF8.GetString(text, length);
    }

    /// <summary>
    /// OpenGL's booleans are single bytes, so the signatures use byte in place of bool.
    /// </summary>
    static byte Byte(bool value) => value ? (byte)1 : (byte)0;
}
