import { XMLParser } from 'fast-xml-parser';

/** Children by name, each a list, or the text of an element that has none. */
export type XmlElement = string | { [child: string]: XmlElement[] };

/** A parsed document: its root element under the root's name. */
export type XmlDocumentTree = Record<string, XmlElement>;

type Node = Record<string, Node[] | string>;

const TEXT = '#text';
/** Texts that stand as they are, signs included. */
const LITERAL = '#literal';

/** Entities that a document declares, and files that it names, are left alone: only the standard signs are read. */
const parser = new XMLParser({
  preserveOrder: true,
  ignoreAttributes: true,
  ignoreDeclaration: true,
  ignorePiTags: true,
  parseTagValue: false,
  trimValues: false,
  processEntities: false,
  textNodeName: TEXT,
  cdataPropName: LITERAL,
});

const SIGNS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

const plain = (text: string): string =>
  text.replace(/&(?:#(\d{1,7})|#x([\da-f]{1,6})|(amp|lt|gt|quot|apos));/gi, (whole, decimal, hex, name) => {
    if (name) return SIGNS[name] ?? whole;
    const code = decimal ? Number(decimal) : Number.parseInt(hex, 16);
    return code <= 0x10ffff ? String.fromCodePoint(code) : whole;
  });

function textOf(nodes: Node[]): string {
  return nodes
    .map((node) => (LITERAL in node ? (node[LITERAL] as Node[]).map((part) => part[TEXT]).join('') : node[TEXT]))
    .map((text, position) => (LITERAL in nodes[position] ? text : plain(String(text))))
    .join('')
    .trim();
}

const nameOf = (node: Node): string | undefined => Object.keys(node).find((key) => key !== TEXT && key !== LITERAL);

function elementOf(nodes: Node[]): XmlElement {
  const children = nodes.filter(nameOf);
  if (children.length === 0) return textOf(nodes);
  // Without a prototype a child can have any name.
  const element: Record<string, XmlElement[]> = Object.create(null);
  for (const child of children) {
    const name = nameOf(child) as string;
    element[name] ??= [];
    element[name].push(elementOf(child[name] as Node[]));
  }
  return element;
}

/** The document as nested records. Throws when it is none, or a broken one. */
export function readXml(text: string): XmlDocumentTree {
  const nodes = parser.parse(text.replace(/^\uFEFF/, '').trimStart(), true) as Node[];
  const root = nodes.find(nameOf);
  const name = root && nameOf(root);
  if (!name) throw new SyntaxError('no root element');
  return { [name]: elementOf(root[name] as Node[]) };
}
