/*
 * Counts the faults in a set of measurements and puts them into words. `summarizeMeasurements`
 * does the counting and the other functions phrase its result, so the number on a button and the
 * one in the copied text agree. The copied text joins the layout check and the count with the
 * sizes and a word on the picture.
 */
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import type { Measurements } from '../measure'

/**
 * The bound itself passes: 8 px is not tiny, 7.9 px is.
 */
const TINY_TEXT_PX = 8
/**
 * Also written out in the words of `listMeasuredIssues`, which have to change with it. A ratio of
 * exactly 4.5 passes.
 */
const MIN_CONTRAST_RATIO = 4.5

export interface IssueSummary {
  /** The ids of the texts. */
  readonly clippedText: readonly string[]
  readonly truncatedText: readonly string[]
  readonly tinyText: readonly string[]
  readonly lowContrast: readonly string[]
  readonly overlaps: number
  readonly outOfBounds: number
  readonly crossings: number
  readonly labelOnLine: number
  readonly consoleErrors: number
  /**
   * Not the sum of the other fields, since a text that is both clipped and truncated counts once.
   */
  readonly total: number
}

const idsOf = (entries: readonly { readonly id: string }[]) => entries.map(({ id }) => id)

export function summarizeMeasurements(measurements: Measurements): IssueSummary {
  const { text, contrast } = measurements
  const lists = {
    tinyText: idsOf(text.filter(({ px }) => px > 0 && px < TINY_TEXT_PX)),
    lowContrast: idsOf(contrast.filter(({ ratio }) => ratio < MIN_CONTRAST_RATIO)),
  }
  // Whatever is added here enters the total by itself through `Object.values`, but needs its own
  // entry in `listMeasuredIssues` to be named.
  const counts = {
    overlaps: measurements.overlaps.length,
    outOfBounds: measurements.outOfBounds.length,
    crossings: measurements.crossings.length,
    labelOnLine: measurements.labelOnLine.length,
    consoleErrors: measurements.consoleErrors.length,
  }
  const cut = text.filter(({ clipped, truncated }) => clipped || truncated).length
  const others = [lists.tinyText.length, lists.lowContrast.length, ...Object.values(counts)]
  return {
    clippedText: idsOf(text.filter(({ clipped }) => clipped)),
    truncatedText: idsOf(text.filter(({ truncated }) => truncated)),
    ...lists,
    ...counts,
    total: others.reduce((sum, count) => sum + count, cut),
  }
}

/** The kinds of problems that were found, as one line. */
export function listMeasuredIssues(summary: IssueSummary): string {
  const { clippedText, truncatedText, tinyText, lowContrast } = summary
  const found: readonly (readonly [number, string])[] = [
    [clippedText.length, `clipped (${clippedText.join(', ')})`],
    [truncatedText.length, 'truncated'],
    [summary.overlaps, 'overlaps'],
    [summary.outOfBounds, 'out of bounds'],
    [summary.crossings, 'crossings'],
    [summary.labelOnLine, 'labels on a line'],
    [tinyText.length, 'tiny text'],
    [lowContrast.length, 'below 4.5:1 contrast'],
    [summary.consoleErrors, 'console errors'],
  ]
  // Kinds with a count of 0 drop out, so a summary without faults gives an empty string.
  return found
    .filter(([count]) => count > 0)
    .map(([count, what]) => `${count} ${what}`)
    .join(', ')
}

const measuredLine = (summary: IssueSummary): string =>
  summary.total > 0 ? `Measured: ${summary.total} (${listMeasuredIssues(summary)})` : 'Measured: 0'

/** What whoever made the surface says of its layout; nothing where they say nothing. */
function layoutCheckLine(diagnostics: unknown): string | undefined {
  // Takes a bare list, or a record that holds one under `diagnostics`. A list decides before `ok`
  // is looked at.
  const list = Array.isArray(diagnostics) ? diagnostics : fieldOf(diagnostics, 'diagnostics')
  if (Array.isArray(list)) {
    if (list.length === 0) return 'Layout check: verified'
    return `Layout check: ${list.length} ${list.length === 1 ? 'issue' : 'issues'}`
  }
  const ok = isRecord(diagnostics) ? diagnostics.ok : undefined
  // Compared with true and false exactly, so any other value leaves the layout check out of the
  // text.
  if (ok === true) return 'Layout check: verified'
  return ok === false ? 'Layout check: not verified' : undefined
}

export function inspectionSummaryText(measurements: Measurements, diagnostics: unknown, hasPicture: boolean): string {
  const { box, viewport, theme } = measurements
  const check = layoutCheckLine(diagnostics)
  return [
    `${check ? `${check}. ` : ''}${measuredLine(summarizeMeasurements(measurements))}.`,
    `Rendered ${box.w}x${box.h} px in a ${viewport.w}x${viewport.h} viewport, ${theme} theme.`,
    hasPicture ? 'The screenshot is attached as an image.' : 'No screenshot is attached.',
  ].join(' ')
}
