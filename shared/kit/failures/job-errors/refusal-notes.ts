import { globalSlot } from '../../values/global-slot'
import { textFieldOf } from '../../values/unknown-value'

interface ActionRefusal {
  readonly action: string
  readonly code?: string | null
  readonly message: string
}

export interface RefusalNote extends Required<ActionRefusal> {
  readonly at: number
}

const MOST_NOTES = 20

/** Keeps the page's last refused actions, oldest first. Noting never fails: a malformed refusal is left out. */
export function noteActionRefusal(refusal: ActionRefusal): void {
  const action = textFieldOf(refusal, 'action')
  const message = textFieldOf(refusal, 'message').trim()
  if (!action || !message) return
  const notes = globalSlot<RefusalNote[]>('quendal.kit.action-refusal-notes', () => [])
  notes.push({ action, code: textFieldOf(refusal, 'code').trim() || null, message, at: Date.now() })
  while (notes.length > MOST_NOTES) notes.shift()
}
