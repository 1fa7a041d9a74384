import { isSectionBlock, type PeekBlock, type PeekSectionRow } from '@quendal/design-system/peek/blocks/block'
import { usePeekHold } from '@quendal/design-system/peek/card/hold'
import { Peek } from '@quendal/design-system/peek/record/peek'
import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import { type StartedSearch, useWebSearch } from './web-search'

/** The record of a value's card, but for what every value has. */
interface ContactRecord extends PeekRecord {
  /** Stand last, with the web search. */
  readonly actions?: readonly PeekSectionRow[]
}

export interface ContactCardProps {
  /** Called only while the card is open: a page may show hundreds of values. */
  record(): ContactRecord
  about?: readonly PeekBlock[]
  /** What to search the web for. */
  query: string
  search: StartedSearch | undefined
  onSearch(search: StartedSearch): void
  pinned: boolean
  onClose(): void
}

function closingFirst(block: PeekBlock, close: () => void): PeekBlock {
  if (!isSectionBlock(block) || !block.rows) return block
  const rows = block.rows.map((row) => {
    if (!row.onSelect) return row
    const onSelect = () => {
      close()
      return row.onSelect?.()
    }
    return { ...row, onSelect }
  })
  return { ...block, rows }
}

export function ContactCard({ record, about = [], query, search, onSearch, pinned, onClose }: ContactCardProps) {
  usePeekHold(pinned)
  const { row, answer } = useWebSearch(query, search, onSearch)
  const { actions = [], body = [], ...rest } = record()
  const blocks: PeekBlock[] = [
    ...body,
    ...about,
    ...(answer ? [answer] : []),
    { section: 'Actions', rows: row ? [...actions, row] : actions },
  ]
  return <Peek size="sm" record={{ ...rest, body: blocks.map((block) => closingFirst(block, onClose)) }} />
}
