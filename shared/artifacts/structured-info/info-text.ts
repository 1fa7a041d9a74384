import { valueMarkdown } from '@quendal/content-ir/readable/kind-value-markdown'
import { kindServerDataFromStoredValue } from '@quendal/content-ir/routes/kind-route'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { storedKindValue } from '@quendal/rich-content/artifacts/stored-kind-value'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'

/** Models write the card as JSON, too. */
function readable(text: string | undefined): string | undefined {
  const value = parseWrittenJson(text ?? '')
  if (!isRecord(value)) return value === undefined ? text : valueMarkdown(value)
  const { title, ...others } = value
  return [typeof title === 'string' && `**${title}**`, valueMarkdown(others)].filter(Boolean).join('\n\n')
}

/** The markdown of a summary card, wherever it came in; nothing when there is none. */
export const structuredInfoText = (serverData: unknown, data: unknown, raw?: string): string | undefined =>
  readable(writtenText(serverData, data, raw))

function writtenText(serverData: unknown, data: unknown, raw?: string): string | undefined {
  const served = textFieldOf(serverData, 'content')
  if (served) return served
  const value = data ?? raw
  const stored = textFieldOf(kindServerDataFromStoredValue(storedKindValue(value)), 'content')
  return stored || (typeof data === 'string' ? data : raw) || undefined
}

interface StructuredInfoCounts {
  readonly sectionCount: number
  readonly bulletPoints: number
  readonly wordCount: number
}

const BOLD_LINE = /^[ \t]*\*\*[^*\r\n]+\*\*[ \t]*$/

/** What the card says of its text. Sections are headed by bold lines; one at the very beginning is the title. */
export function countInfo(content: string): StructuredInfoCounts {
  const lines = content.split(/\r\n|\r|\n/)
  const bold = lines.filter((line) => BOLD_LINE.test(line))
  const startsWithTitle = BOLD_LINE.test(lines.find((line) => line.trim() !== '') ?? '')
  return {
    sectionCount: bold.length - (startsWithTitle ? 1 : 0),
    bulletPoints: lines.filter((line) => /^\s*[*-]\s/.test(line)).length,
    wordCount: content.replaceAll('**', '').split(/\s+/).filter(Boolean).length,
  }
}
