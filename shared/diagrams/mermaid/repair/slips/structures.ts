// Entities, classes, requirements and mind maps.
import { mapBodyLines } from '../../source/front-matter'

const RELATION_SIGN = /[|}][|o](?:--|\.\.)[|o][|{]/
const RELATION = new RegExp(`^\\s*(?:"[^"]*"|\\S+)\\s+${RELATION_SIGN.source}\\s+(?:"[^"]*"|[^\\s:]+)\\s*$`)
const ATTRIBUTE = /^(\s*)(\w[^\s"{}]*)[ \t]+([^\s"{}]+)[ \t]+(?=\S)([^"{}]*[^"{}\s])(?:[ \t]+"([^"]*)")?\s*$/
const KEYS: Readonly<Record<string, string>> = { PK: 'PK', FK: 'FK', UK: 'UK', UNIQUE: 'UK' }

/** The length of a type, or its values. */
const TYPE_DETAILS = /^(\s*\w+)\(([^()]*)\)(?=\s+\w)/

const quotedName = (name: string): string =>
  /^[^"[\]]*\s[^"[\]]*$/.test(name.trim()) ? `"${name.trim()}"` : name.trim()

/** Names of several words stand in quotes, and types hold no blanks. */
export function entityNames(line: string): string {
  const relation = RELATION_SIGN.exec(line)
  if (relation) {
    const [sign] = relation
    const label = line.includes(':') ? line.indexOf(':') : line.length
    const to = line.slice(relation.index + sign.length, label)
    return `${quotedName(line.slice(0, relation.index))} ${sign} ${quotedName(to)} ${line.slice(label)}`.trimEnd()
  }
  const body = line.indexOf('{')
  if (body > 0) return `${quotedName(line.slice(0, body))} ${line.slice(body)}`
  return line.replace(TYPE_DETAILS, (_, type, details: string) => `${type}(${details.replace(/['"\s]/g, '')})`)
}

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

const CLASS_BODY = /^\s*class\b.*\{\s*$/
/** What can't stand within a class. */
const CLASS_STATEMENT =
  /^\s*(?:class|namespace|note|direction)\s|\s(?:<\|)?(?:--|\.\.)(?:\|>|>|\*|o)?\s|\s[*o<](?:--|\.\.)\s/

/** Ends the bodies of classes that go on into the next statement. */
export function closeClassBodies(source: string): string {
  let isOpen = false
  const closed = mapBodyLines(source, (line) => {
    const runsOn = isOpen && CLASS_STATEMENT.test(line)
    if (CLASS_BODY.test(line)) isOpen = true
    else if (runsOn || line.includes('}')) isOpen = false
    return runsOn ? `}\n${line}` : line
  })
  return isOpen ? `${closed}\n}` : closed
}

const FIELD = /^(\s*(?:id|text|type|docref)\s*:\s*)([^"\s].*?)(\s*)$/i

/** Quotes what is said of a requirement where it holds more than words. */
export const quoteRequirement = (line: string): string =>
  line.replace(FIELD, (found, start: string, words: string, end: string) =>
    /^[\w ]+$/.test(words) ? found : `${start}"${words.replaceAll('"', "'")}"${end}`,
  )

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
