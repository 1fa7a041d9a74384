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
const SECTION_NAMES = { title: ['heading', 'name', 'section'], content: ['text', 'body', 'description', 'summary'] }
const SOURCE_NAMES = { title: ['name', 'source'], url: ['link', 'href'] }

/** A finding may be a text, or a record that says the same under a title. */
function findingText(finding: Fields): string {
  const { fields, rest } = readFields(finding, FINDING_NAMES)
  const [name, body] = [valueInWords(fields.title), withRestInLine(valueInWords(fields.text), rest)]
  return name && body ? `**${name}**: ${body}` : name || body
}

function sectionOf(section: Fields) {
  const { fields, rest } = readFields(section, SECTION_NAMES)
  const { content } = fields
  const text = Array.isArray(content)
    ? content.map((item) => `- ${isRecord(item) ? findingText(item) : valueInWords(item)}`).join('\n')
    : valueInWords(content)
  return { title: valueInWords(fields.title), content: withRest(text, rest) }
}

function sourceOf(source: Fields) {
  const { fields, rest } = readFields(source, SOURCE_NAMES)
  const [title, url] = [withRestInLine(valueInWords(fields.title), rest), valueInWords(fields.url)]
  return title || url ? [{ title: title || url, url }] : []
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
    sections: [...rowsOf(listed(fields.sections), 'content'), ...more.filter(isSection)].map(sectionOf),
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
