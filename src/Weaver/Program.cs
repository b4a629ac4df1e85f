using Mono.Cecil;
using Mono.Cecil.Cil;
using Weaver;

// weaver ASSEMBLY REFERENCES: gives the methods of the assembly their override slots. REFERENCES is a
// file with the path of each assembly that it refers to, one a line.
var (path, references) = (args[0], args[1]);

// Written aside first, under the final name: the assembly names its symbol file.
var aside = Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(path)!, "woven")).FullName;
var woven = Path.Combine(aside, Path.GetFileName(path));

using var resolver = new References(File.ReadAllLines(references));
using (var assembly = AssemblyDefinition.ReadAssembly(path, new ReaderParameters { AssemblyResolver = resolver, ReadSymbols = true }))
{
    if (!new SlotWeaver(assembly.MainModule).Run())
        return 0; // woven already: the build was interrupted right after it

    assembly.Write(woven, new WriterParameters { SymbolWriterProvider = new PortablePdbWriterProvider(), DeterministicMvid = true });
}

// The assembly last: whoever finds it woven finds its symbols, too.
File.Move(Path.ChangeExtension(woven, ".pdb"), Path.ChangeExtension(path, ".pdb"), overwrite: true);
File.Move(woven, path, overwrite: true);
return 0;
