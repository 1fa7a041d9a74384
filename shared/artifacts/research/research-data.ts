import { additionalDetailsOf, detailsBulletList } from '@quendal/content-ir/readable/details'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRest, withRestInLine } from '@quendal/rich-content/written-fields'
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

const FIELDS = ['title', 'summary', 'findings', 'sections', 'sources']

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
    ? content.map((item) => `- ${valueInWords(item)}`).join('\n')
    : valueInWords(content)
  return { title: valueInWords(fields.title), content: withRest(text, rest) }
}

function sourceOf(source: Fields) {
  const { fields, rest } = readFields(source, SOURCE_NAMES)
  const [title, url] = [withRestInLine(valueInWords(fields.title), rest), valueInWords(fields.url)]
  return title || url ? [{ title: title || url, url }] : []
}

const listed = (value: unknown) => (typeof value === 'string' && value.trim() ? [value] : value)

/** Nothing for a value that says none of what a report says. */
export function readResearchReport(value: unknown): ResearchReport | undefined {
  if (!isRecord(value) || !FIELDS.some((field) => value[field])) return undefined
  return {
    title: stringOrEmpty(value.title),
    summary: shownText(value.summary),
    findings: rowsOf(listed(value.findings), 'text').map(findingText).filter(Boolean),
    sections: rowsOf(listed(value.sections), 'content').map(sectionOf),
    sources: rowsOf(listed(value.sources), 'url').flatMap(sourceOf),
    details: detailsBulletList(additionalDetailsOf(value, FIELDS)) ?? '',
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
