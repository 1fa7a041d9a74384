/*
 * Reads the words, icons and archived state of linked records and turns the rows into lookups by
 * record id. Callers enter through relationWordsMany, which passes their asks to a gatherer kept
 * for their core; the gatherer then calls readRelationWords with the combined ask.
 */
import { success } from '@quendal/data/results'
import { filledOr, listOf } from '@quendal/data/stored-values'
import {
  batchedRelationWords,
  type RelationIcon,
  type RelationWordsAsk,
  type RelationWordsReader,
  type RelationWordsResult,
} from '../../kinds/relation-words'
import type { ClientCore } from '../core'

const WHERE = 'relationWordsMany'

async function readRelationWords(core: ClientCore, ask: RelationWordsAsk): Promise<RelationWordsResult> {
  const args = { p_field_id: ask.field_id, p_record_ids: ask.record_ids }
  const withIcons = await core.askLoose('relation_words_with_icons_many', args, WHERE)
  // An empty answer to an ask that has ids counts as not taken, just like a failure, and the door
  // without icons is asked instead. With no ids, an empty answer is the expected one and saves the
  // second call.
  const isTaken = withIcons.ok && (listOf(withIcons.data).length > 0 || ask.record_ids.length === 0)
  const items = core.rowsOf(isTaken ? withIcons : await core.ask('relation_words_many', args, WHERE), WHERE)
  if (!items.ok) return items

  const words = new Map<string, string>()
  const icons = new Map<string, RelationIcon>()
  const archived: string[] = []
  for (const item of items.data) {
    const id = filledOr(item.record_id, undefined)
    if (!id) continue
    const [icon = null, tableIcon = null] = [item.icon, item.table_icon]
    if (typeof item.words === 'string') words.set(id, item.words)
    if (item.archived === true) archived.push(id)
    // A record with neither icon gets no entry, and one with a single icon has null for the other.
    if (icon || tableIcon) icons.set(id, { icon, tableIcon })
  }
  return { ...success(Object.fromEntries(words)), archived, icons: Object.fromEntries(icons) }
}

/**
 * The gatherer must outlive a single call, or there would be nothing to join later asks to. The
 * weak key lets it go together with its core.
 */
const gatherers = new WeakMap<ClientCore, RelationWordsReader>()

/** The words that name linked records. Each cell may ask for its own: calls for one field are sent together. */
export function relationWordsMany(core: ClientCore, ask: RelationWordsAsk): Promise<RelationWordsResult> {
  const gathering = gatherers.get(core) ?? batchedRelationWords((all) => readRelationWords(core, all))
  gatherers.set(core, gathering)
  return gathering(ask)
}
