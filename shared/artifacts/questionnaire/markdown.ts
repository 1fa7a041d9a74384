import { parseJson } from '@quendal/kit/parse-json'
import { fenceLineRoles } from '@quendal/rich-content/code-ranges/fenced-code'
import { parseFenceOpener } from '@quendal/rich-content/code-ranges/fences'
import { createLineContext } from '@quendal/rich-content/line-context'
import { findTableEnd, isTableHeaderAt } from '@quendal/rich-content/pipe-tables'
import type { QuestionnaireSection, QuestionnaireSections, SectionItem } from './section-shape'

const HEADING = /^#{1,3}\s+/
const BOLD_LINE = /^\*\*([^*]+)\*\*$/
const RULE = /^(?:={3,}|-{3,}|\*{3,}|_{3,})$/
const LIST_LINE = /^(?:[*-]|\d+\.)\s+/
/** An answer may bring the questionnaire in its element. */
const TAG = /^<\/?questionnaire(?:\s[^>]*)?>$/i

/** Some write the choices as a list of tasks. The form has boxes of its own. */
const TASK_BOX = /^\[[ x]?\]\s+/i

const withoutBold = (text: string): string => text.replace(/\*\*(.+?)\*\*/g, '$1')

interface OpenSection {
  title: string
  intro: string[]
  items: SectionItem[]
  outro: string[]
  tables: string[]
  codeBlocks: { language: string; code: string }[]
  jsonBlocks: unknown[]
}

const newSection = (title: string): OpenSection => ({
  title: withoutBold(title),
  intro: [],
  items: [],
  outro: [],
  tables: [],
  codeBlocks: [],
  jsonBlocks: [],
})

/** A section of which only the title was written says nothing. */
const isEmpty = ({ title: _, ...parts }: OpenSection) => Object.values(parts).every((part) => part.length === 0)

/** A first heading that asks nothing names the questionnaire, and the words below it describe that. */
const isTitleOfAll = ({ title, intro, ...parts }: OpenSection) =>
  title !== 'Introduction' && !intro.some((line) => line.includes('Type:')) && isEmpty({ ...parts, title, intro: [] })

const closed = ({ intro, outro, tables, ...section }: OpenSection): QuestionnaireSection => ({
  ...section,
  tables: [...new Set(tables)],
  intro: intro.join(' '),
  outro: outro.join(' '),
})

interface OpenItem {
  readonly name: string
  readonly children: OpenItem[]
}

const itemOf = ({ name, children }: OpenItem): SectionItem =>
  children.length > 0 ? { name, children: children.map(itemOf) } : { name }

/** The list that begins at the line, and the line after it. */
function readList(lines: readonly string[], first: number): { items: SectionItem[]; end: number } {
  const indentOf = (line: string) => line.length - line.trimStart().length
  const top: OpenItem[] = []
  const levels = [{ indent: indentOf(lines[first] ?? ''), items: top }]
  let end = first
  for (; end < lines.length; end++) {
    const line = lines[end] ?? ''
    const text = line.trim()
    if (text === '') continue
    if (!LIST_LINE.test(text) || RULE.test(text)) break
    const indent = indentOf(line)
    while (levels.length > 1 && indent < (levels.at(-1)?.indent ?? 0)) levels.pop()
    const level = levels.at(-1)
    const parent = level && indent > level.indent ? level.items.at(-1) : undefined
    if (parent) levels.push({ indent, items: parent.children })
    levels.at(-1)?.items.push({ name: withoutBold(text.replace(LIST_LINE, '').replace(TASK_BOX, '')), children: [] })
  }
  return { items: top.map(itemOf), end }
}

/** Reads the questions that were written as headings with a "Type:" below them, and what stands around them. */
export function parseQuestionnaireMarkdown(text: string): QuestionnaireSections {
  const source = text.replaceAll(/\r\n?/g, '\n')
  const lines = source.split('\n')
  const roles = fenceLineRoles(source)
  const context = createLineContext()
  const sections: OpenSection[] = []
  const [intro, outro]: [string[], string[]] = [[], []]
  /** Where text outside of all sections goes: before the first one to the introduction, then to the closing words. */
  let around: string[] = intro
  let open: OpenSection | undefined
  /** The section of the first heading of the highest level. */
  let headed: OpenSection | undefined

  const begin = (title: string): OpenSection => {
    open = newSection(title)
    sections.push(open)
    return open
  }
  const end = () => {
    open = undefined
    around = outro
  }

  for (let index = 0; index < lines.length; index++) {
    const line = lines[index]?.trim() ?? ''
    const title = HEADING.test(line) ? line.replace(HEADING, '') : BOLD_LINE.exec(line)?.[1]
    if (roles[index] === 'open') {
      let last = index + 1
      while (roles[last] === 'body') last++
      // Nothing is kept of code that doesn't end.
      if (roles[last] === 'close') {
        const language = parseFenceOpener(line)?.lang || 'plaintext'
        const code = lines.slice(index + 1, last).join('\n')
        const section = open ?? begin('Code Block')
        section.codeBlocks.push({ language, code })
        if (language === 'json') section.jsonBlocks.push(parseJson(code))
        index = last
      } else index = last - 1
    } else if (RULE.test(line)) end()
    else if (title !== undefined) {
      end()
      const section = begin(title)
      if (line.startsWith('# ')) headed ??= section
    } else if (isTableHeaderAt(lines, index, context)) {
      const last = findTableEnd(lines, index, context)
      const section = open ?? begin('')
      section.tables.push(lines.slice(index, last).join('\n'))
      index = last - 1
    } else if (LIST_LINE.test(line)) {
      const list = readList(lines, index)
      if (open) open.items.push(...list.items)
      else around.push(...list.items.map(({ name }) => name))
      index = list.end - 1
    } else if (line !== '' && !TAG.test(line)) {
      const words = withoutBold(line)
      if (!open) around.push(words)
      else if (open.items.length > 0) open.outro.push(words)
      else open.intro.push(words)
    }
  }
  if (sections[0] && sections[0] === headed && isTitleOfAll(headed)) {
    intro.push(`# ${headed.title}`, ...headed.intro)
    sections.shift()
  }
  return {
    intro: intro.join('\n'),
    sections: sections.filter((section) => !isEmpty(section)).map(closed),
    outro: outro.join('\n'),
  }
}
