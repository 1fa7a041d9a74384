import type { AnswerDeckProps } from '@quendal/design-system/answer-deck'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import { useMemo } from 'react'
import type { RowDeckConfig, RowDeckOffer } from './deck-config'
import { useRowDeck } from './use-row-deck'

interface RowDeckProps extends RowDeckConfig, Omit<AnswerDeckProps, 'look' | 'source' | keyof RowDeckConfig> {
  /** The alias of the source. */
  readonly source: string
  readonly offer?: RowDeckOffer
}

// Most applets have no deck.
const AnswerDeck = clientLazy<AnswerDeckProps>(
  async () => (await import('@quendal/design-system/answer-deck/answer-deck')).AnswerDeck,
  { loading: () => <RegionSkeleton shape="cards" count={1} /> },
)

/** The same as long as it says the same: applets write it down anew at every draw. */
function useSameValue<Value>(value: Value): Value {
  const text = JSON.stringify(value)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the text tells whether the value is another.
  return useMemo(() => value, [text])
}

/** Rows as cards that people answer by a swipe, a press or a key. Each answer goes into its row. */
export function RowDeck({
  source: alias,
  offer,
  text,
  answer,
  kicker,
  tag,
  suggested,
  reason,
  fields,
  group,
  pick,
  parts,
  showIf,
  categoryTable,
  answers,
  answerValues,
  query,
  ...deck
}: RowDeckProps) {
  const config = useSameValue<RowDeckConfig>({
    ...{ text, answer, kicker, tag, suggested, reason, fields, group, pick, parts },
    ...{ showIf, categoryTable, answers, answerValues, query },
  })
  const { source } = useRowDeck(alias, config, useSameValue(offer))
  return <AnswerDeck {...deck} look="tag" source={source} />
}
