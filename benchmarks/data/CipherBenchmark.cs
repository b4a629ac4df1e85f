/*
 * Compares LuaCrypto.Decrypt with the bare XXTEA deciphering loop over about as much data.
 * Encipher sets the key before it makes the container that Decrypt reads on each call.
 */
using System.Runtime.InteropServices;

namespace Benchmarks;

/// <summary>Deciphers a script of 64 KB. Goal: at least 0.9 times the speed of the bare cipher loop.</summary>
[MemoryDiagnoser]
public class CipherBenchmark
{
    private readonly uint[] _words = new uint[16 * 1024 + 1];
    private readonly uint[] _key = [1, 2, 3, 4];
    private byte[] _container = null!;

    [GlobalSetup]
    public void Encipher()
    {
        LuaCrypto.Key = MemoryMarshal.AsBytes<uint>(_key).ToArray();
        var text = new byte[64 * 1024];
        new Random(1).NextBytes(text);
        _container = LuaCrypto.Encrypt(text)!;
    }

    /// <summary>
    /// Works in place, so each call starts from the words that the last one left; the amount of
    /// work does not depend on them.
    /// </summary>
    [Benchmark(Baseline = true)]
    public uint BareLoop()
    {
        var (words, key) = (_words, _key);
        var last = words.Length - 1;
        var y = words[0];
        // 52 / 16385 is 0, so the sum starts at six times the constant and reaches 0 after six
        // rounds.
        for (var sum = (uint)(6 + 52 / words.Length) * 0x9E3779B9; sum != 0; sum -= 0x9E3779B9)
        {
            var e = sum >> 2 & 3;
            for (var p = last; p >= 0; p--)
            {
                // The words form a ring: word 0 has the last one as its neighbour.
                var z = words[p > 0 ? p - 1 : last];
                y = words[p] -= ((z >> 5 ^ y << 2) + (y >> 3 ^ z << 4)) ^ ((sum ^ y) + (key[p & 3 ^ e] ^ z));
            }
        }

        return y;
    }

    [Benchmark]
    public byte[]? Decrypt() => LuaCrypto.Decrypt(_container);
}
