import { type ReactNode, useEffect } from 'react'
import { HoleNote } from './hole-note'
import type { HoleState } from './messages'

export type TellState = (state: HoleState, sentence?: string) => void

function useTold(onState: TellState, state: HoleState, sentence?: string): void {
  useEffect(() => onState(state, sentence), [onState, state, sentence])
}

export function Drawn({ onState, children }: { onState: TellState; children: ReactNode }) {
  useTold(onState, 'drawn')
  return children
}

interface NotDrawnProps {
  onState: TellState
  sentence: string
  kind?: 'refused' | 'archived' | 'unsupported' | 'failed'
}

export function NotDrawn({ onState, sentence, kind = 'refused' }: NotDrawnProps) {
  useTold(onState, kind === 'archived' ? 'refused' : kind, sentence)
  return <HoleNote kind={kind}>{sentence}</HoleNote>
}

export const Loading = () => <HoleNote kind="loading">Loading…</HoleNote>

/** `what` is a noun, as in "live run". */
export const Unsupported = ({ onState, what }: { onState: TellState; what: string }) => (
  <NotDrawn kind="unsupported" onState={onState} sentence={`This app can't show a ${what} here yet.`} />
)
