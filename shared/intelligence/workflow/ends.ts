import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'

export type WorkflowOutcome =
  | { readonly phase: 'complete'; readonly text: string; readonly value: unknown }
  | { readonly phase: 'failed' | 'stopped'; readonly problem: { readonly kind: string; readonly message: string } }

export const WORKFLOW_END_EVENTS: Readonly<Record<string, 'failed' | 'stopped'>> = {
  run_failed: 'failed',
  run_errored: 'failed',
  run_cancelled: 'stopped',
}

export const COMPLETED_EVENT = 'run_completed'

/** What an end says of its reason: the first text in its error or its message. */
export function workflowEndReason(end: ServerRecord): string | null {
  const texts = [end.error, end.message].map((said) => (typeof said === 'string' ? said : textFieldOf(said, 'message')))
  return texts.map((text) => text.trim()).find((text) => text !== '') ?? null
}

export function workflowEndWords(end: ServerRecord, name: string): string {
  return workflowEndReason(end) ?? `The workflow ${name.replace(/^run_/, '')}.`
}

/** The reason that a run's row gives. */
export function rowError(row: unknown): ServerRecord {
  const error = fieldOf(row, 'error')
  return { error, message: fieldOf(error, 'technical') }
}
