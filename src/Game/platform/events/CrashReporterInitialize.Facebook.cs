/*
 * Brings up the Facebook SDK, reports activations and purchases to it, and logs the answer about a
 * deferred app link. OnCreated and AppPaused(false) both lead to ActivateFacebook, which activates
 * at once if the SDK is initialized and otherwise initializes it. OnFacebookInitialized then
 * continues with the activation and the link request.
 */
using System.Globalization;

namespace Meridel;

public sealed partial class CrashReporterInitialize
{
    /// <param name="priceAmount">As the store writes it, with signs and separators.</param>
    /// <param name="code">The currency in three letters.</param>
    public static void FbLogEventForPurchase(string priceAmount, string code, string productId) =>
        OutsideServices.Facebook.LogPurchase(
            float.Parse(AdjustSDK.PlainAmount(priceAmount, '.'), CultureInfo.InvariantCulture), code, productId);

    // At the start and at every return to the game.
    private static void ActivateFacebook()
    {
        var facebook = OutsideServices.Facebook;
        if (facebook.IsInitialized)
        {
            facebook.ActivateApp();
            return;
        }

        facebook.Initialize(OnFacebookInitialized, shown =>
        {
            if (Repo.IsLog)
                Repo.Log(shown ? "The game view is being shown" : "The game view is being hidden");
        });
    }

    private static void OnFacebookInitialized()
    {
        var facebook = OutsideServices.Facebook;
        if (!facebook.IsInitialized)
        {
            Repo.LogError("Failed to initialize the Facebook SDK!");
            return;
        }

        if (Repo.IsLog)
            Repo.Log("Facebook is initialized ok!");

        // ActivateFacebook returned without activating when it had to initialize first, so that
        // activation is made up for here.
        facebook.ActivateApp();
        facebook.FetchDeferredAppLink(OnDeferredAppLink);
    }

    private static void OnDeferredAppLink(FacebookResult result)
    {
        const string Step = "Facebook.FetchDeferredAppLinkData ";
        // The order decides what is reported: an error is logged even when Repo.IsLog is off,
        // everything after it only when it is on. A cancelled result counts as cancelled even if
        // Raw has text.
        if (!string.IsNullOrEmpty(result.Error))
            Repo.LogError($"{Step}Failed: {result.Error}");
        else if (!Repo.IsLog)
            return;
        else if (result.IsCancelled)
            Repo.LogWarning($"{Step}Cancelled: {result.Raw}");
        else if (!string.IsNullOrEmpty(result.Raw))
            Repo.Log($"{Step}Success: {result.Raw}");
        else
            Repo.LogWarning($"{Step}Empty Response!");
    }
}
