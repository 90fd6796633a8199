import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

interface Class {
  /** Its name within the package, such as "Map.Entry". */
  path: string;
  kind: string;
  head: string;
  constants: string[];
  members: string[];
  inner: Class[];
}

const modifiers = 'public protected private static final abstract default synchronized native'.split(' ');
const annotation = /@(?!interface)[\w.]+(\((?:"(?:\\.|[^"])*"|\([^()]*\)|[^()"])*\))? ?/g;

/** Splits a text, but not inside angle brackets. */
function split(text: string, at: string): string[] {
  const parts = [''];
  let depth = 0;
  for (const letter of text) {
    if (letter === '<') depth++;
    if (letter === '>') depth--;
    if (letter === at && depth === 0) parts.push('');
    else parts[parts.length - 1] += letter;
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}

/** Reads a line such as "public static class Map.Entry<K> extends Base implements Readable". */
function readClass(line: string): Class {
  const words = split(line, ' ');
  const at = words.findIndex((word) => !modifiers.includes(word));
  const [kind = '', name = '', ...parents] = words.slice(at);
  const path = name.replace(/<.*/, '');
  const ownName = name.slice(path.lastIndexOf('.') + 1);
  // The list also calls interfaces and enums abstract or final.
  const kept = words.slice(0, at).filter((word) => kind === 'class' || !['abstract', 'final'].includes(word));
  const head = [...kept, kind, ownName, ...readParents(kind, parents)].join(' ');
  return { path, kind, head, constants: [], members: [], inner: [] };
}

/** Reads "extends A implements B C". In the list, interfaces implement others; in Java, they extend them. */
function readParents(kind: string, words: string[]): string[] {
  if (kind === '@interface') return [];
  const end = words.includes('implements') ? words.indexOf('implements') : words.length;
  const [extended, implemented] = [words.slice(1, end), words.slice(end + 1)];
  const lists =
    kind === 'interface'
      ? { extends: [...extended, ...implemented] }
      : { extends: extended, implements: implemented };
  return Object.entries(lists).flatMap(([word, names]) =>
    names.length > 0 ? [`${word} ${names.join(', ')}`] : [],
  );
}

function readMethod(text: string, isInterface: boolean): string {
  const open = text.indexOf('(');
  const close = text.indexOf(')', open);
  const parameters = split(text.slice(open + 1, close), ',').map((type, i) => `${type} p${i}`);
  const hasBody =
    !/\babstract\b/.test(text.slice(0, open)) && !(isInterface && !/\b(default|static)\b/.test(text));
  const start = text.slice(0, open).replace(/\b(synchronized|native) /g, '');
  return `${start}(${parameters.join(', ')})${text.slice(close + 1, -1)} ${hasBody ? '{ throw null; }' : ';'}`;
}

function readMember(line: string, { kind, constants, members }: Class) {
  const [word = ''] = line.split(' ', 1);
  const text = line.slice(word.length + 1);
  if (word === 'enum_constant') constants.push(/(\w+);/.exec(text)?.[1] ?? '');
  if (word === 'field') members.push(text);
  // Java itself adds `values` and `valueOf` to enums.
  const isImplicit = kind === 'enum' && / value(s|Of)\(/.test(text);
  if (word === 'method' && !isImplicit) members.push(readMethod(text, kind.endsWith('interface')));
  if (word === 'ctor') members.push(readMethod(text.replace(/[\w.]+\.(\w+)\(/, '$1('), false));
}

/** Reads the classes of a package, including inner ones, by their path. */
function readClasses(lines: string[]): Map<string, Class> {
  const classes = new Map<string, Class>();
  let current: Class | undefined;
  for (const line of lines) {
    if (line.endsWith('{')) {
      current = readClass(line.slice(0, -1));
      const { path } = current;
      classes.set(path, current);
      classes.get(path.slice(0, Math.max(0, path.lastIndexOf('.'))))?.inner.push(current);
    } else if (current) readMember(line, current);
  }
  return classes;
}

const print = ({ kind, head, constants, members, inner }: Class): string =>
  [`${head} {`, kind === 'enum' ? `${constants.join(', ')};` : '', ...members, ...inner.map(print), '}'].join(
    '\n',
  );

const withoutNotes = (line: string) =>
  line
    .replace(annotation, '')
    .replace(/;\s*\/\/.*/, ';')
    .trim();

/**
 * Writes Java classes without code for a list of signatures in Android's format, so that javac can check the code that
 * uses them. Errors in the classes themselves (a missing super constructor, a constant without a value) don't matter.
 */
export function writeStubs(list: string, folder: string) {
  for (const part of list.split(/^(?=package )/m).slice(1)) {
    const [first = '', ...lines] = part.split('\n').map(withoutNotes);
    const packageName = first.split(' ')[1] ?? '';
    for (const [path, one] of readClasses(lines)) {
      // Inner classes are printed in their outer ones.
      if (path.includes('.')) continue;
      const file = `${folder}/${packageName.replaceAll('.', '/')}/${path}.java`;
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, `package ${packageName};\n${print(one)}\n`);
    }
  }
}
