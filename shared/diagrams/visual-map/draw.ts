// Draws a map at the first width at which it can be drawn.
import { messageOf } from '@quendal/kit/message-of'
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { withinTime } from '@quendal/kit/within-time'
import type { MapDiagnostic, RenderResult } from '../map-engine'
import type { VisualMapRecord } from './read-visual-map'

export type MapEngine = typeof import('../map-engine')

export type Drawing =
  | {
      readonly ok: true
      readonly svg: string
      readonly fallbackWidth: number | undefined
      /** How many problems it had by the rules that it asked for. */
      readonly relaxedFrom?: number
    }
  | { readonly ok: false; readonly diagnostics: readonly MapDiagnostic[] }

/** An engine that hasn't answered by then counts as failed. */
const LONGEST_SILENCE_MS = 20_000

const timers = {
  after(ms: number, run: () => void) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
}

/** An engine that is stuck must not leave the view waiting for ever. */
export const answerOf = <Answer>(ask: () => Answer | Promise<Answer>): Promise<Answer> =>
  withinTime(timers, LONGEST_SILENCE_MS, 'The diagram engine', async () => ask())

/** The widths to try, in their order. 0 leaves it to the engine. */
export function renderWidths(
  measured: number,
  receipt: VisualMapRecord['receipt'],
  desktopWidth: unknown,
): readonly number[] {
  const widths = [measured]
  if (!receipt) return widths
  const available = measured || Number.POSITIVE_INFINITY
  if (isFiniteNumber(desktopWidth) && desktopWidth > 1 && available >= desktopWidth) widths.push(desktopWidth - 1)
  const { targetWidth } = receipt
  if (isFiniteNumber(targetWidth) && targetWidth > 0 && targetWidth < available) widths.push(targetWidth)
  return [...new Set(widths)]
}

/** The map by the rules for ordinary maps, where it asks for those of a showcase. */
function relaxedShowcaseSpec(spec: VisualMapRecord['spec']): VisualMapRecord['spec'] | undefined {
  const { meta } = spec
  if (textFieldOf(meta, 'quality_profile') !== 'showcase' || !isRecord(meta)) return undefined
  return { ...spec, meta: { ...meta, quality_profile: 'standard' } }
}

interface DrawRequest {
  readonly width: number
  readonly theme: 'light' | 'dark'
  readonly isUnified: boolean
}

export async function drawMap(
  engine: MapEngine,
  { type, spec, receipt }: VisualMapRecord,
  { width, theme, isUnified }: DrawRequest,
): Promise<Drawing> {
  const widths = renderWidths(width, receipt, engine.DESKTOP_READER_DIAGRAM_WIDTH)
  async function draw(drawn: VisualMapRecord['spec']): Promise<Drawing> {
    let failure: Drawing | undefined
    for (const targetWidth of widths) {
      const options = { theme, mode: 'embed', ...(targetWidth > 0 && { targetWidth }) } as const
      const result = await answerOf(() => engine.render(type, drawn, options)).catch(failed)
      if (result.ok) return { ok: true, svg: result.svg, fallbackWidth: result.receipt.fallbackWidth }
      failure ??= { ok: false, diagnostics: result.diagnostics }
    }
    return failure ?? { ok: false, diagnostics: [] }
  }
  const drawing = await draw(spec)
  const relaxed = !drawing.ok && isUnified ? relaxedShowcaseSpec(spec) : undefined
  if (drawing.ok || !relaxed) return drawing
  const again = await draw(relaxed)
  return again.ok ? { ...again, relaxedFrom: drawing.diagnostics.length } : drawing
}

const failed = (error: unknown): RenderResult => ({
  ok: false,
  svg: '',
  diagnostics: [{ message: messageOf(error), severity: 'error' }],
  receipt: {},
})

/** The markup in that theme, where it says one. */
export const withSvgTheme = (svg: string, theme: string): string =>
  svg.replace(/^(\s*<svg\b[^>]*?\sdata-theme=")(?:light|dark)(")/, `$1${theme}$2`)
