import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

interface Class {
  head: string;
  isEnum: boolean;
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

function readHead(line: string) {
  const words = split(line, ' ');
  const from = words.findIndex((word) => !modifiers.includes(word));
  const [kind = '', name = ''] = words.splice(from, 2);
  const isClass = kind === 'class';
  const lists: Record<string, string[]> = { extends: [], implements: [] };
  let list: string[] = [];
  for (const word of words.splice(from)) {
    if (word in lists) list = lists[word] as string[];
    else list.push(word);
  }
  const parents = isClass || kind === 'enum' ? lists : { extends: Object.values(lists).flat() };
  const path = name.replace(/<.*/, '');
  const own = name.slice(path.lastIndexOf('.') + 1);
  const kept = words.filter((word) => isClass || !['abstract', 'final'].includes(word));
  const rest = Object.entries(parents)
    .filter(([, names]) => names.length > 0 && kind !== '@interface')
    .map(([word, names]) => `${word} ${names.join(', ')}`);
  return { path, kind, head: [...kept, kind, own, ...rest].join(' ') };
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

/**
 * Writes Java classes without code for a list of signatures in Android's format, so that javac can check the code that
 * uses them. Errors in the classes themselves (a missing super constructor, a constant without a value) don't matter.
 */
export function writeStubs(list: string, folder: string) {
  let packageName = '';
  let classes = new Map<string, Class>();
  let current: Class | undefined;
  let kind = '';

  const print = ({ head, isEnum, constants, members, inner }: Class): string =>
    [`${head} {`, isEnum ? `${constants.join(', ')};` : '', ...members, ...inner.map(print), '}'].join('\n');

  for (const raw of list.split('\n')) {
    const line = raw
      .replace(annotation, '')
      .replace(/;\s*\/\/.*/, ';')
      .trim();
    const [word = ''] = line.split(' ', 1);
    const text = line.slice(word.length + 1);
    if (word === 'package') {
      packageName = text.split(' ')[0] ?? '';
      classes = new Map();
    } else if (raw === '}') {
      for (const [path, one] of classes) {
        if (path.includes('.')) continue;
        const file = `${folder}/${packageName.replaceAll('.', '/')}/${path}.java`;
        mkdirSync(dirname(file), { recursive: true });
        writeFileSync(file, `package ${packageName};\n${print(one)}\n`);
      }
    } else if (line.endsWith('{')) {
      const { path, head, ...more } = readHead(line.slice(0, -1));
      kind = more.kind;
      current = { head, isEnum: kind === 'enum', constants: [], members: [], inner: [] };
      classes.set(path, current);
      classes.get(path.slice(0, Math.max(0, path.lastIndexOf('.'))))?.inner.push(current);
    } else if (word === 'enum_constant') {
      current?.constants.push(/(\w+);/.exec(text)?.[1] ?? '');
    } else if (word === 'field') {
      current?.members.push(text);
    } else if (word === 'method' && !(kind === 'enum' && / value(s|Of)\(/.test(text))) {
      current?.members.push(readMethod(text, kind.endsWith('interface')));
    } else if (word === 'ctor') {
      current?.members.push(readMethod(text.replace(/[\w.]+\.(\w+)\(/, '$1('), false));
    }
  }
}
