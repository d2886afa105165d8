namespace Fablemarch.Lobby;

public sealed partial class StartFlowManager
{
    /// <summary>The version file: where this edition plays, and from which one on that is possible.</summary>
    public sealed record Version
    {
        /// <summary>The folder of its packs.</summary>
        public string path { get; set; } = "";

        public string asset_version { get; set; } = "";

        /// <summary>The oldest application that may run.</summary>
        public string apk_version { get; set; } = "";

        public string server_url { get; set; } = "";

        // The same for an application that its store is still looking at.
        public string next_path { get; set; } = "";

        public string next_asset_version { get; set; } = "";

        public string next_apk_version { get; set; } = "";

        public string next_server_url { get; set; } = "";

        /// <summary>What holds for this application.</summary>
        public Version For(string application) => getVersion(application) != getVersion(next_apk_version) ? this
            : new() { path = next_path, asset_version = next_asset_version, apk_version = next_apk_version, server_url = next_server_url };
    }
}
