import { detectDiagramType } from '../source/detect-type'
import { CLEANUP_RULES, type DiagramFix, REPAIR_RULES } from './rules'

export type ParseCheck = { readonly ok: true } | { readonly ok: false; readonly error?: string }

export interface RepairResult {
  /** The text after all rules that changed it. */
  readonly source: string
  /** Whether it can be drawn. */
  readonly valid: boolean
  readonly fixes: readonly DiagramFix[]
  /** Why it can't be, in words. */
  readonly error?: string
}

const UNREADABLE = 'Mermaid could not parse this diagram'

function logRecovery(fixes: readonly DiagramFix[], length: number): void {
  const names = fixes.map(({ rule }) => rule).join(' → ')
  console.warn(
    `[MermaidSanitize] RECOVERED an invalid diagram (${length} chars) via ${fixes.length} fix(es): ${names}`,
    fixes,
  )
}

/**
 * Mends the typical slips of a text that can't be drawn, until the first change that helps. A text that still arrives is
 * only cleaned, since it may end anywhere.
 */
export async function repairDiagram(
  source: string,
  check: (source: string) => Promise<ParseCheck>,
  isStreaming = false,
): Promise<RepairResult> {
  const first = await check(source)
  if (first.ok) return { source, valid: true, fixes: [] }

  const fixes: DiagramFix[] = []
  let text = source
  let { error } = first
  const applies = ({ rule, detail, apply }: (typeof REPAIR_RULES)[number]): boolean => {
    const next = apply(text, error)
    if (next === text) return false
    text = next
    fixes.push({ rule, detail })
    return true
  }
  const recovered = (): RepairResult => {
    if (!isStreaming) logRecovery(fixes, source.length)
    return { source: text, valid: true, fixes }
  }

  for (const rule of CLEANUP_RULES) applies(rule)
  if (fixes.length > 0) {
    const cleaned = await check(text)
    if (cleaned.ok) return recovered()
    error = cleaned.error ?? error
  }
  if (isStreaming) return { source: text, valid: false, fixes }

  const type = detectDiagramType(text)
  for (const rule of REPAIR_RULES) {
    if ((rule.types && !rule.types.includes(type)) || !applies(rule)) continue
    const result = await check(text)
    if (result.ok) return recovered()
    error = result.error ?? error
  }
  // An error names a line, and people see their own text.
  const hasOwnLines = text.split('\n').length === source.split('\n').length
  return { source: text, valid: false, fixes, error: (hasOwnLines ? error : first.error) ?? UNREADABLE }
}
