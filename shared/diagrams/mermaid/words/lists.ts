import { paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import { labelWords } from './label-words'

const SHAPE = /^[^\s[({]*[[({)]+(.*?)[\])}(]+(?:@\{.*\})?$/

/** Branches below each other, each as deep as its line is indented. */
export function outlineInWords(lines: readonly string[], title: string): string {
  const open: number[] = []
  const items = lines.map((line) => {
    const indent = line.length - line.trimStart().length
    while ((open.at(-1) ?? -1) >= indent) open.pop()
    open.push(indent)
    const words = line.trim().replace(/:::.*$/, '')
    return `${'  '.repeat(open.length - 1)}- ${labelWords(SHAPE.exec(words)?.[1] ?? words)}`
  })
  return paragraphs([title && `**${title}**`, items.join('\n')])
}

/** Events, steps and points: each has a name, and behind colons what is known of it. */
export function entriesInWords(lines: readonly string[], title: string): string {
  const items: string[] = []
  let indent = ''
  for (const line of lines) {
    const section = /^\s*section\s+(.+)$/.exec(line)?.[1]
    const [name = '', ...facts] = line.split(':').map((part) => labelWords(part.replace('-->', '→')))
    const known = facts.join(', ').replace(/^\[(.*)\]$/, '$1')
    if (section !== undefined) items.push(`- ${labelWords(section)}`)
    // Further events of the same time may stand in lines of their own.
    else if (name === '' && items.length > 0) items.push(`${items.pop()}, ${known}`)
    else items.push(`${indent}- ${[name, known].filter(Boolean).join(': ')}`)
    if (section !== undefined) indent = '  '
  }
  return paragraphs([title && `**${title}**`, items.join('\n')])
}

const SETTING = /^\s*(?:dateFormat|axisFormat|tickInterval|todayMarker|excludes|includes|weekday|weekend|click)\b/
/** By which others follow a task. */
const TASK_ID = /^(?!(?:done|active|crit|milestone|vert)$)[a-z_][\w-]*$/i

/** A plan's tasks with their days. */
export function tasksInWords(lines: readonly string[], title: string): string {
  const tasks = lines
    .filter((line) => !SETTING.test(line))
    .map((line) => {
      const end = line.lastIndexOf(':')
      const facts = end === -1 ? [] : line.slice(end + 1).split(',')
      return { name: line.slice(0, end === -1 ? undefined : end).trim(), facts: facts.map((fact) => fact.trim()) }
    })
  const names = new Map(
    tasks.flatMap(({ name, facts }) => facts.filter((fact) => TASK_ID.test(fact)).map((id) => [id, name])),
  )
  const told = tasks.map(({ name, facts }) => {
    const known = facts
      .filter((fact) => fact !== '' && !TASK_ID.test(fact))
      .map((fact) => fact.replace(/(?<=^(?:after|until)\s.*)[\w-]+/g, (id) => names.get(id) ?? id))
    return known.length > 0 ? `${name}: ${known.join(', ')}` : name
  })
  return entriesInWords(told, title)
}
