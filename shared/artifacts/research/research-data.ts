import { capitalize } from '@quendal/kit/capitalize'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import {
  type Fields,
  fieldWords,
  readFields,
  valueInWords,
  withRest,
  withRestInLine,
} from '@quendal/rich-content/written-fields'
import { rowsOf } from '../guide/values'
import { shownText } from '../shown-text'

export interface ResearchReport {
  readonly title: string
  /** In markdown, like all its longer texts. */
  readonly summary: string
  readonly findings: readonly string[]
  readonly sections: readonly { readonly title: string; readonly content: string }[]
  readonly sources: readonly { readonly title: string; readonly url: string }[]
  /** Everything else that the report says. */
  readonly details: string
}

const REPORT_NAMES = {
  title: ['name', 'topic'],
  summary: ['abstract', 'executive summary', 'overview', 'introduction'],
  findings: ['key findings', 'results', 'insights', 'key insights', 'key points'],
  sections: ['chapters', 'body'],
  sources: ['references', 'citations', 'bibliography'],
}
const FINDING_NAMES = { title: ['heading', 'name'], text: ['content', 'description', 'finding', 'detail', 'summary'] }
const SECTION_NAMES = {
  title: ['heading', 'name', 'section'],
  content: ['text', 'body', 'description', 'summary'],
  subsections: ['sections', 'children', 'parts'],
}
const SOURCE_NAMES = { title: ['name', 'source'], url: ['link', 'href'] }

/** A finding may be a text, or a record that says the same under a title. */
function findingText(finding: Fields): string {
  const { fields, rest } = readFields(finding, FINDING_NAMES)
  const [name, body] = [valueInWords(fields.title), withRestInLine(valueInWords(fields.text), rest)]
  return name && body ? `**${name}**: ${body}` : name || body
}

const DEEPEST_HEADING = 6

function sectionOf(section: Fields, level = 2): ResearchReport['sections'][number] {
  const { fields, rest } = readFields(section, SECTION_NAMES)
  const { content, subsections } = fields
  const text = Array.isArray(content)
    ? content.map((item) => `- ${isRecord(item) ? findingText(item) : valueInWords(item)}`).join('\n')
    : valueInWords(content)
  const within = rowsOf(subsections, 'content').map((part) => {
    const { title, content } = sectionOf(part, level + 1)
    return [title && `${'#'.repeat(Math.min(level + 1, DEEPEST_HEADING))} ${title}`, content]
      .filter(Boolean)
      .join('\n\n')
  })
  const said = withRest(text, Array.isArray(subsections) ? rest : { subsections, ...rest })
  return { title: valueInWords(fields.title), content: [said, ...within].filter(Boolean).join('\n\n') }
}

function sourceOf(source: Fields) {
  const { fields, rest } = readFields(source, SOURCE_NAMES)
  const [title, written] = [withRestInLine(valueInWords(fields.title), rest), valueInWords(fields.url)]
  // A source may be a book or a person, whose name leads nowhere.
  const url = /\s/.test(written) ? '' : written
  const name = [title, url ? '' : written].filter(Boolean).join(' · ')
  return name || url ? [{ title: name || url, url }] : []
}

/** Parts that many reports have a field for. They read as sections. */
const IS_SECTION = /^(?:background|method|discussion|analysis|limit|implication|recommend|conclusion|next|outlook)/i

const listed = (value: unknown) => (typeof value === 'string' && value.trim() ? [value] : value)

/** Nothing for a value that says none of what a report says. */
export function readResearchReport(value: unknown): ResearchReport | undefined {
  if (!isRecord(value)) return undefined
  const { fields, rest } = readFields(value, REPORT_NAMES)
  if (!Object.values(fields).some(Boolean)) return undefined
  const more = Object.entries(rest).map(([name, content]) => ({ title: capitalize(fieldWords(name)), content }))
  const isSection = ({ title }: { readonly title: string }) => IS_SECTION.test(title)
  return {
    title: stringOrEmpty(fields.title),
    summary: shownText(fields.summary),
    findings: rowsOf(listed(fields.findings), 'text').map(findingText).filter(Boolean),
    sections: [...rowsOf(listed(fields.sections), 'content'), ...more.filter(isSection)].map((section) =>
      sectionOf(section),
    ),
    sources: rowsOf(listed(fields.sources), 'url').flatMap(sourceOf),
    details: more
      .filter((part) => !isSection(part))
      .map(({ title, content }) => `- **${title}:** ${valueInWords(content)}`)
      .join('\n'),
  }
}

/** The whole report as one text, for notes. */
export function reportToMarkdown({ title, summary, findings, sections, sources, details }: ResearchReport): string {
  const parts = [
    title && `# ${title}`,
    summary,
    findings.length > 0 && `## Findings\n\n${findings.map((finding) => `- ${finding}`).join('\n')}`,
    ...sections.map((section) =>
      [section.title && `## ${section.title}`, section.content].filter(Boolean).join('\n\n'),
    ),
    sources.length > 0 &&
      `## Sources\n\n${sources.map((source) => `- ${source.url ? `[${source.title}](${source.url})` : source.title}`).join('\n')}`,
    details && `## Additional details\n\n${details}`,
  ]
  return `${parts.filter(Boolean).join('\n\n')}\n`
}
