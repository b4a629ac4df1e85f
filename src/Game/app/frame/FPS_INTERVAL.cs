namespace Meridel;

/// <summary>The tiers of the fixed step, named after their periods in milliseconds.</summary>
public enum FPS_INTERVAL { FPS_INTERVAL_30, FPS_INTERVAL_198, FPS_INTERVAL_495, FPS_INTERVAL_990 }
