// Entities, classes and mind maps.
import { mapBodyLines } from '../../source/front-matter'

const RELATION = /^\s*\S+\s+[|}][|o](?:--|\.\.)[|o][|{]\s+[^\s:]+\s*$/
const ATTRIBUTE = /^(\s*)(\w[^\s"{}]*)[ \t]+([^\s"{}]+)[ \t]+(?=\S)([^"{}]*[^"{}\s])(?:[ \t]+"([^"]*)")?\s*$/
const KEYS: Readonly<Record<string, string>> = { PK: 'PK', FK: 'FK', UK: 'UK', UNIQUE: 'UK' }

/** Relations get a label, if only an empty one. Of an attribute's words only keys can stand beside its name. */
export function entityLine(line: string): string {
  if (RELATION.test(line)) return `${line.trimEnd()} : ""`
  const [, indent = '', type = '', name = '', rest = '', comment] = ATTRIBUTE.exec(line.trimEnd()) ?? []
  if (!name) return line
  const words = rest
    .replace(/\bPRIMARY KEY\b/i, 'PK')
    .replace(/\bFOREIGN KEY\b/i, 'FK')
    .split(/[\s,]+/)
  const keys = new Set(words.flatMap((word) => KEYS[word.toUpperCase()] ?? []))
  const others = words.filter((word) => !KEYS[word.toUpperCase()]).join(' ')
  const remark = [others, comment].filter(Boolean).join(', ')
  return `${indent}${type} ${name}${keys.size > 0 ? ` ${[...keys].join(', ')}` : ''}${remark ? ` "${remark}"` : ''}`
}

/** `Repository<T>`, but for the members of classes, which may be written so. */
export function withClassTypes(source: string): string {
  let isInClass = false
  return mapBodyLines(source, (line) => {
    const isMember = isInClass
    if (isInClass ? line.includes('}') : /\{\s*$/.test(line)) isInClass = !isInClass
    if (isMember) return line
    const end = line.includes(':') ? line.indexOf(':') : line.length
    return line.slice(0, end).replace(/(?<=\w)<(\w[\w ,]*)>/g, '~$1~') + line.slice(end)
  })
}

const BRANCH = /^(\s*[^\s()[\]{}"]*)(\(\(|\{\{|\)\)|\[|\(|\))/
const CLOSERS: Readonly<Record<string, string>> = { '((': '))', '{{': '}}', '))': '((', '[': ']', '(': ')', ')': '(' }

/** Puts the words of a mind map's branch in quotes where they hold brackets. */
export function quoteBranch(line: string): string {
  const [, start = '', open = ''] = BRANCH.exec(line) ?? []
  const close = CLOSERS[open]
  const trimmed = line.trimEnd()
  if (!close || !trimmed.endsWith(close)) return line
  const words = trimmed.slice(start.length + open.length, -close.length)
  return /[()[\]{}]/.test(words) && !words.startsWith('"')
    ? `${start}${open}"${words.replaceAll('"', "'")}"${close}`
    : line
}
