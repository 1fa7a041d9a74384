// Notes, records and people that a text names.
import { bindHostComponent, bindHostHook } from './bind'
import { nothing } from './fallbacks'

/** What the host knows of a wiki link's target. Nothing while it is still looking. */
export type WikiTarget =
  | {
      readonly state: 'found'
      readonly id: string
      readonly title: string
      /** As in "Note". */
      readonly typeLabel: string
      readonly address?: string | null
    }
  | { readonly state: 'unavailable'; readonly message: string }
  | { readonly state: 'missing'; readonly title: string }

export interface NoteBody {
  readonly body?: string | null
  readonly error?: string | null
}

export interface CreatedNote {
  readonly address?: string | null
  /** Why there is no note. */
  readonly error?: unknown
}

export interface FoundPerson {
  readonly userId: string
  readonly name: string
  readonly role?: string | null
}

export interface PersonCardProps {
  userId: string
  onClose(): void
}

const NOT_CREATED = Promise.resolve({ error: 'This app has no notes.' })
const NOT_LOADED = Promise.resolve({ error: 'This app has no notes.' })

export const useWikiTarget = bindHostHook('useWikiTarget', nothing, 'wiki links show as their text')
export const createNote = bindHostHook('createNote', () => NOT_CREATED, 'no note can be created from a link')
export const loadNoteBody = bindHostHook('loadNoteBody', () => NOT_LOADED, 'embedded notes show no text')
export const lookUpPerson = bindHostHook(
  'lookUpPerson',
  () => Promise.resolve(undefined),
  'mentioned people show as their text',
)
export const PersonCard = bindHostComponent('PersonCard', undefined, 'no card opens for a mentioned person')
