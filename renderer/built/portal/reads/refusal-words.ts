import { mapStoreError } from '@quendal/data/results'
import { refusalSentence } from '@quendal/records-ui/refusals'
import type { DoorRefusal } from './door-refusal'

const PLAIN_REFUSAL = 'P0001'

/** What a client reads of a refusal. As wherever records are drawn, ids and the database's own names are kept from them. */
export const refusalWords = ({ message, code, hint, door }: DoorRefusal): string =>
  refusalSentence(mapStoreError({ message, code: code ?? PLAIN_REFUSAL, hint: hint ?? '' }, door))
