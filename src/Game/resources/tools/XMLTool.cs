using System.Xml;

namespace Meridel;

/// <summary>
/// XML files for scripts, inside the folders that the game writes to. Scripts can use elements, but not the document:
/// it would open and write any file.
/// </summary>
public static class XMLTool
{
    // A document type could pull in any file, or swell without end.
    private static readonly XmlReaderSettings Reading = new() { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null };

    /// <summary>A missing file gives a document with an empty root, not saved yet.</summary>
    /// <exception cref="XmlException">The file is damaged.</exception>
    public static XmlDocument LoadXml(string directory, string fileName, string rootNodeName)
    {
        Directory.CreateDirectory(OwnFolders.Writable(directory));
        var document = new XmlDocument { XmlResolver = null };
        try
        {
            using var file = File.OpenRead(OwnFolders.Readable(Path.Join(directory, fileName)));
            using var reader = XmlReader.Create(file, Reading);
            document.Load(reader);
        }
        catch (FileNotFoundException)
        {
            document.AppendChild(document.CreateXmlDeclaration("1.0", "utf-8", "yes"));
            document.AppendChild(document.CreateElement(rootNodeName));
        }

        return document;
    }

    public static void SaveXml(XmlDocument xmlDoc, string directory, string fileName)
    {
        using var file = new AtomicFile(OwnFolders.Replaceable(Path.Join(directory, fileName)));
        xmlDoc.Save(file.Stream);
        file.Commit();
    }

    public static void DeleteXml(string directory, string fileName)
    {
        var path = OwnFolders.Replaceable(Path.Join(directory, fileName));
        if (File.Exists(path))
            File.Delete(path);
    }

    public static XmlNodeList? GetXMLNodeListByXpath(XmlDocument? xmlDoc, string xpath) => xmlDoc?.SelectNodes(xpath);

    public static int GetXMLNodeListCount(XmlNodeList? nodeList) => nodeList?.Count ?? 0;

    public static XmlNode? GetXMLNodeByXpath(XmlDocument? xmlDoc, string xpath) => GetNode(xmlDoc, xpath);

    public static XmlNode? GetXMLNode(XmlNodeList? nodeList, int i) => nodeList?[i];

    /// <param name="nodeName">An XPath expression.</param>
    public static XmlNode? GetNode(XmlNode? parentNode, string nodeName) => parentNode?.SelectSingleNode(nodeName);

    /// <summary>Empty when there is no such node.</summary>
    public static string GetNodeText(XmlNode? parentNode, string nodeName) => GetNode(parentNode, nodeName)?.InnerText ?? "";

    /// <summary>A new element that is in no place yet.</summary>
    public static XmlElement CreateElement(XmlDocument xmlDoc, string name) => xmlDoc.CreateElement(name);

    public static void SetNodeText(XmlNode? node, string text) => node?.InnerText = text;

    public static void AppendChild(XmlNode? parentNode, XmlNode node) => parentNode?.AppendChild(node);

    public static void RemoveChild(XmlNode? parentNode, XmlNode node) => parentNode?.RemoveChild(node);
}
