namespace Fablemarch.Tools;

/// <summary>
/// A panel beside a battle. It saves the current camera in a preset, or moves the camera to a preset.
/// </summary>
public sealed class SkillCinema : Screen
{
    public int fileNo { get; set; } = 1;

    public required ToolSettingPanel Preset { get; set; }

    static Camera Camera => BattleContext.Camera.getMainCamera()!;

    /// <summary>
    /// Distance that the camera of a stage has moved with the heroes. It is subtracted, because presets refer to the
    /// first section.
    /// </summary>
    static Vector3 Way => BattleContext.Camera.Transform.Position;

    public void SaveCameraFile() =>
        CameraPresets.Change(EditorFiles.Of(Loop), fileNo, BattleContext.MapSettings.stage!.CT, preset =>
        {
            (CameraPose.Of(Camera) with { Position = Camera.Transform.Position - Way }).Write(preset);
            preset.DefaultCameraFOV = Camera.FieldOfView;
        });

    public void LoadCameraFile()
    {
        if (CameraPresets.Read(EditorFiles.Of(Loop), fileNo) is not { DefaultCameraFOV: > 0 } preset) return;
        BattleContext.Camera.cameraNotUpdate = true; // Otherwise it would follow the battle.
        (CameraPose.Of(preset, Way.X) with { View = preset.DefaultCameraFOV }).Apply(Camera);
    }

    protected override void OnFirstFrame() =>
        Preset.Show([new("MAKING_PRESET", () => fileNo, chosen => fileNo = (int)chosen) { To = 99 }]);
}
