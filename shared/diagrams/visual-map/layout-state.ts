// What a map says of its own layout.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { Validation } from '../map-engine'
import type { Drawing } from './draw'
import type { VisualMapRecord } from './read-visual-map'

/** The check that the page makes itself. */
export type LayoutCheck =
  | { readonly state: 'pending' | 'failed' }
  | { readonly state: 'done'; readonly ok: boolean; readonly issues: number; readonly zoom: boolean }

export type LayoutState =
  | { readonly state: 'checking' | 'unchecked' }
  | { readonly state: 'verified'; readonly zoom: boolean }
  | { readonly state: 'unverified'; readonly issues: number }

/** A map that arrives unchecked is checked here. */
export const needsLayoutCheck = ({ verified, issues, receipt }: VisualMapRecord, isStreaming: boolean): boolean =>
  !isStreaming && !verified && issues === 0 && receipt === null

export function summarizeValidation({ ok, diagnostics, fallbackWidth }: Validation): LayoutCheck {
  const errors = diagnostics.filter(({ severity }) => severity !== 'warning').length
  return { state: 'done', ok, issues: ok ? 0 : Math.max(1, errors), zoom: ok && Boolean(fallbackWidth) }
}

export function layoutCheckState(
  { verified, issues, receipt }: VisualMapRecord,
  isStreaming: boolean,
  check: LayoutCheck | undefined,
  drawnWidth: number | undefined,
): LayoutState {
  if (isStreaming) return { state: 'checking' }
  const zoom = isFiniteNumber(drawnWidth) || isFiniteNumber(receipt?.fallbackWidth)
  if (verified) return { state: 'verified', zoom }
  if (issues > 0 || receipt) return { state: 'unverified', issues }
  if (check?.state === 'pending') return { state: 'checking' }
  if (check?.state !== 'done') return { state: 'unchecked' }
  return check.ok ? { state: 'verified', zoom: zoom || check.zoom } : { state: 'unverified', issues: check.issues }
}

/** What can't be drawn, or only by easier rules, isn't called verified. */
export function demoteVerified(state: LayoutState, issues: number, drawing: Drawing | undefined): LayoutState {
  const problems = drawing?.ok ? drawing.relaxedFrom : drawing?.diagnostics.length
  if (state.state !== 'verified' || problems === undefined) return state
  return { state: 'unverified', issues: issues || problems }
}

export function layoutChipText(state: LayoutState): string | undefined {
  switch (state.state) {
    case 'checking':
      return 'Checking layout'
    case 'verified':
      return state.zoom ? 'Layout check: verified · zoom for detail' : undefined
    case 'unverified':
      if (state.issues === 0) return 'Layout check: not verified'
      return `Layout check: ${state.issues} ${state.issues === 1 ? 'issue' : 'issues'}`
    case 'unchecked':
      return 'Layout check: not run'
  }
}
