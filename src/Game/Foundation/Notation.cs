using System.Globalization;

namespace Fablemarch.Game;

/// <summary>
/// Number, date and time format of a language. Whole numbers without an explicit format get thousands separators.
/// </summary>
public sealed class Notation : IFormatProvider, ICustomFormatter
{
    /// <summary>Format for a multiple, as in "x 3". Translated texts use the key OBJECT_COUNT instead.</summary>
    public const string Times = "'x\u00A0'#,##0";

    readonly NumberFormatInfo numbers;
    readonly DateTimeFormatInfo dates;

    /// <summary>Percent sign as it follows a number, with a no-break space in languages that want one.</summary>
    public string PercentSign => numbers.PercentSymbol;

    /// <summary>Sign between thousands: a comma or a point.</summary>
    public string GroupSeparator => numbers.NumberGroupSeparator;

    /// <summary>Format for a number in percent, with two decimals at most.</summary>
    public string PercentFormat { get; }

    public Notation(string language)
    {
        var style = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        (numbers, dates) = (style.NumberFormat, style.DateTimeFormat);
        dates.ShortDatePattern = "yyyy.MM.dd";
        dates.MonthDayPattern = "MM.dd";
        dates.ShortTimePattern = "tt hh:mm";
        dates.LongTimePattern = "tt hh:mm:ss";
        switch (language)
        {
            case "ko": (dates.AMDesignator, dates.PMDesignator) = ("오전", "오후"); break;
            case "ja" or "zh": (dates.ShortTimePattern, dates.LongTimePattern) = ("H:mm", "H:mm:ss"); break;
            case "es":
                (numbers.NumberGroupSeparator, numbers.NumberDecimalSeparator) = (".", ",");
                (numbers.PercentGroupSeparator, numbers.PercentDecimalSeparator) = (".", ",");
                numbers.PercentSymbol = "\u00A0%";
                dates.ShortDatePattern = "dd'/'MM'/'yyyy";
                dates.MonthDayPattern = "dd'/'MM";
                dates.ShortTimePattern = "HH:mm";
                dates.LongTimePattern = "HH:mm:ss";
                break;
            default:
                dates.ShortDatePattern = "d MMM yyyy";
                dates.MonthDayPattern = "d MMM";
                dates.ShortTimePattern = "h:mm tt";
                dates.LongTimePattern = "h:mm:ss tt";
                break;
        }
        PercentFormat = $"0.##'{numbers.PercentSymbol}'";
    }

    public object? GetFormat(Type? formatType)
    {
        if (formatType == typeof(ICustomFormatter)) return this;
        if (formatType == typeof(NumberFormatInfo)) return numbers;
        return formatType == typeof(DateTimeFormatInfo) ? dates : null;
    }

    public string Format(string? format, object? arg, IFormatProvider? formatProvider) => arg switch
    {
        int or long when format is null or "" => ((IFormattable)arg).ToString("#,##0", numbers),
        IFormattable one => one.ToString(format, this),
        _ => arg?.ToString() ?? "",
    };
}
