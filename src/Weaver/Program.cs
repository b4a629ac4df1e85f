using Mono.Cecil;
using Mono.Cecil.Cil;
using Weaver;

// weaver ASSEMBLY REFERENCES: gives the methods of the assembly their override slots. REFERENCES is a
// file with the path of each assembly that it refers to, one a line.
var (path, references) = (args[0], args[1]);

using var resolver = new References(File.ReadAllLines(references));
var symbols = Path.ChangeExtension(path, ".pdb");
var (newPath, newSymbols) = (path + ".woven", Path.ChangeExtension(path + ".woven", ".pdb"));
using (var assembly = AssemblyDefinition.ReadAssembly(path, new ReaderParameters { AssemblyResolver = resolver, ReadSymbols = true }))
{
    if (!new SlotWeaver(assembly.MainModule).Run())
        return 0; // woven already: the build was interrupted after it

    assembly.Write(newPath, new WriterParameters { SymbolWriterProvider = new PortablePdbWriterProvider(), DeterministicMvid = true });
}

// The assembly last: whoever finds it woven finds its symbols, too.
File.Move(newSymbols, symbols, overwrite: true);
File.Move(newPath, path, overwrite: true);
return 0;
