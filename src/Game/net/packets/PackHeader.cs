using System.Runtime.InteropServices;

namespace Meridel;

// These lie in a packet as they stand here, one behind the other.

/// <summary>How a packet travels.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct LPackHeader
{
    /// <summary>Bytes of the whole packet.</summary>
    public ushort m_wPackSize;
    /// <summary>The seed its payload is masked with; 1 = in the clear.</summary>
    public ushort mEncodeData;
}

/// <summary>What a packet carries.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct MPackHeader
{
    /// <summary>Bytes from here on.</summary>
    public ushort m_wMPackSize;
    public ushort m_wMPackFlag;
    /// <summary>The message id, masked with the seed.</summary>
    public ushort m_wType;
    public ushort m_wConnectionID;
    public ushort mMsgVersion;
}

/// <summary>Which part of a large message a packet carries.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct BPackHeader
{
    public ushort m_wWholePackSize;
    public ushort m_wCurPackSize;
    public ushort m_wSlicePackID;
    public ushort m_wCurPos;
    public uint m_dwBigPackID;
}

/// <summary>The head of every packet.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
internal struct LMPackHeader
{
    public LPackHeader L;
    public MPackHeader M;
}
