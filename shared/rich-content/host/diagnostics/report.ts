import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { readHostCapability } from '../store'

const LONGEST_LINE = 2000

/** What went wrong while content was read or drawn. Reporters add whatever fields tell more. */
export interface RichContentDiagnostic extends Readonly<Record<string, unknown>> {
  /** Such as "content-ir". */
  readonly source: string
  readonly message: string
}

function textOfField(value: unknown): string {
  if (typeof value === 'string') return value
  return value instanceof Error ? value.message : readableJson(value, 0)
}

function lineOf({ source, message, ...fields }: RichContentDiagnostic): string {
  const told = Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${name}=${textOfField(value)}`)
  const detail = told.length > 0 ? ` (${told.join(' ')})` : ''
  return `[rich-content:${source}] ${message}${detail}`.slice(0, LONGEST_LINE)
}

/** The one place where rich content reports a diagnostic: to the host, else to the console. It never throws. */
export function captureRichContentError(fields: Partial<RichContentDiagnostic>): void {
  const diagnostic = { source: 'rich-content', message: '', ...fields }
  const capture = readHostCapability('captureError')
  if (capture) {
    try {
      capture(diagnostic)
      return
    } catch {
      // The host's failure says nothing about the content. The diagnostic goes to the console instead.
    }
  }
  console.error(nullIfThrown(() => lineOf(diagnostic)) ?? '[rich-content] A diagnostic could not be read.', diagnostic)
}
