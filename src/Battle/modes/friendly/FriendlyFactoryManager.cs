/*
 * Joins the duel rules of DuelFactory to the league camera and the friendly field.
 */
namespace Fablemarch.Battle;

public sealed class FriendlyFactoryManager : DuelFactory<LeagueCameraManager, FriendlySettingManager>;
