import type { ReactNode } from 'react'
import type { JobRunRef, LayoutOptions, PastJobRun } from '../../contract'
import type { JobState } from '../../jobs/job-state'
import type { Conversation } from '../conversations/use-job-conversation'
import type { JobInputsForm } from './use-job-inputs'

export interface ConversationHistory {
  /** As the host lists them. */
  readonly runs: readonly PastJobRun[]
  /** False while it is not known whether there are any. */
  readonly isRead: boolean
  /** The open conversation. */
  readonly current: JobRunRef | null
  readonly open: (ref: JobRunRef) => unknown
  readonly startNew: () => void
}

type Drawn = ReactNode | (() => ReactNode)

/** What an applet's code may draw in place of a layout's own parts. */
export interface LayoutSlots {
  readonly gate?: (go: () => void) => ReactNode
  readonly inputs?: (form: JobInputsForm) => ReactNode
  readonly header?: Drawn
  readonly composer?: (conversation: Conversation) => ReactNode
  readonly renderUser?: (text: string, index: number) => ReactNode
  /** Stands below an answer that is complete. */
  readonly afterOutput?: (run: JobState) => ReactNode
  readonly empty?: Drawn
  readonly history?: (history: ConversationHistory) => ReactNode
}

export const drawnSlot = (slot: Drawn): ReactNode => (typeof slot === 'function' ? slot() : slot)

export interface LayoutProps {
  /** The alias of the job. */
  readonly job: string
  readonly options?: LayoutOptions
  readonly slots?: LayoutSlots
}
