using System.Globalization;
using System.Text;

namespace Meridel;

/// <summary>Tells the attribution service which events happened and what was paid.</summary>
public static class AdjustSDK
{
    public static bool IsInitSdk { get; set; }

    public static void InitAdjust()
    {
        OutsideServices.Attribution.Start(ConfigFor(App.Platform), new AttributionLog());
        IsInitSdk = true;
    }

    public static void TrackEvent(string eventToken)
    {
        Prepare();
        OutsideServices.Attribution.Track(eventToken, null);
    }

    /// <param name="num">As the store writes it, with signs and separators.</param>
    /// <param name="cashKind">The currency in three letters.</param>
    public static void TrackRevenue(string eventToken, string num, string cashKind)
    {
        Prepare();
        var amount = double.Parse(PlainAmount(num, DecimalPoint(cashKind)), CultureInfo.InvariantCulture);
        if (Repo.IsLog)
        {
            var written = amount.ToString(CultureInfo.InvariantCulture);
            Repo.Log($" AdjustSDK TraceRevenue  eventToken = {eventToken} , num = {written},cashKind = {cashKind}");
        }

        OutsideServices.Attribution.Track(eventToken, (amount, cashKind));
    }

    internal static AttributionConfig ConfigFor(Platform platform)
    {
        var (id, secret) = platform == Platform.Android
            ? (1, ServiceSettings.AndroidAttributionSecret)
            : (2, ServiceSettings.OtherAttributionSecret);
        return new(ServiceSettings.AttributionToken, id, secret) { IsProduction = true, LogLevel = LogKind.Error };
    }

    /// <summary>Keeps digits, and the decimal point as ".". Without a point there are whole amounts only.</summary>
    internal static string PlainAmount(string text, char? point)
    {
        var plain = new StringBuilder();
        foreach (var c in text)
        {
            if (char.IsAsciiDigit(c))
                plain.Append(c);
            else if (c == point)
                plain.Append('.');
        }

        return plain.ToString();
    }

    // The stores of iPhones write all amounts alike.
    private static char? DecimalPoint(string currency) => App.Platform == Platform.Ios ? '.' : currency switch
    {
        "VND" => null,
        "BRL" => ',',
        _ => '.',
    };

    private static void Prepare()
    {
        if (!IsInitSdk)
            InitAdjust();
    }
}
