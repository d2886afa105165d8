namespace Fablemarch.Battle;

/// <summary>Switches between the cameras of the battle and the film of a chain attack.</summary>
public sealed class CameraFilm : CameraFeature
{
    CameraManager.CameraHold? hold;
    int cullmask;

    /// <summary>Shows the film of a chain attack instead of the battle.</summary>
    public IEnumerator<Wait> playCameraChainAttack()
    {
        hold ??= Rig.Hold();
        if (Rig.uiCamera != null) cullmask = Rig.uiCamera.Layers;
        if (Rig.chainCameraObject != null) Rig.chainCameraObject.Active = true;
        if (Rig.mainCamera.Object.Get<TwirlFilter>() is { } twirl) yield return Wait.For(twirl.Play());
        Rig.mainCamera.Object.Active = false;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = false;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = true;
        if (Rig.uiCamera == null) yield break;
        Rig.uiCamera.Layers = Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack_effect));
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
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = true;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = true;
        if (Rig.uiCamera != null) Rig.uiCamera.Layers = cullmask;
        hold?.Dispose();
        hold = null;
    }
}
