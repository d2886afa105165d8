namespace Fablemarch.Battle;

/// <summary>Switches between the cameras of the battle and the film of a chain attack.</summary>
public sealed class CameraFilm : CameraFeature
{
    CameraManager.CameraHold? hold;
    bool isShown;

    /// <summary>Shows the film of a chain attack instead of the battle.</summary>
    public IEnumerator<Wait> playCameraChainAttack()
    {
        hold ??= Rig.Hold();
        if (Rig.chainCameraObject != null) Rig.chainCameraObject.Active = true;
        if (Rig.mainCamera.Object.Get<TwirlFilter>() is { } twirl) yield return Wait.For(twirl.Play());
        Rig.mainCamera.Object.Active = false;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = false;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = true;
        isShown = true;
        SelectInterfaceLayers();
    }

    /// <summary>Plays the twirl effect on the screen backwards, after the film of a chain attack.</summary>
    public IEnumerator<Wait> Untwist()
    {
        if (Rig.mainCamera.Object.Get<TwirlFilter>() is { } twirl) yield return Wait.For(twirl.Play(isBack: true));
    }

    public void stopCameraChainAttack()
    {
        Rig.mainCamera.Object.Active = true;
        if (Rig.chainCameraObject != null) Rig.chainCameraObject.Active = false;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = !Rig.Effects.IsDark;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = true;
        isShown = false;
        SelectInterfaceLayers();
        hold?.Dispose();
        hold = null;
    }

    /// <summary>
    /// Selects which part of the interface is drawn: that of the film, nothing in power-saving mode, or all of it.
    /// </summary>
    internal void SelectInterfaceLayers()
    {
        if (Rig.uiCamera == null) return;
        int battle = Rig.Effects.IsDark ? 0 : Rig.defaultUICameraCullingMask;
        Rig.uiCamera.Layers =
            isShown ? Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack_effect)) : battle;
    }
}
