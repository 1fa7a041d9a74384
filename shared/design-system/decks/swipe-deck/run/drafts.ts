// What the person has chosen and typed on a card before answering it.
import type { AnswerDetail } from '@quendal/design-system/deck-rules/records'
import { cardStepId } from '@quendal/design-system/deck-rules/steps'
import type { SharedRun } from './shared-run'

export function runDrafts({ latest, change, patch }: SharedRun) {
  const detailsOf = (id: string) => latest.current.state.details[id] ?? null

  function setDetail(id: string, detail: AnswerDetail | null): void {
    change((before) => ({
      ...before,
      touched: cardStepId(id),
      details: { ...before.details, [id]: detail ?? undefined },
    }))
  }

  function setWords(id: string, words: string): void {
    change((before) => ({ ...before, touched: cardStepId(id), words: { ...before.words, [id]: words } }))
    latest.current.props.onWordsChange?.(id, words)
  }

  /** Keeps the card in front until it is answered or left. */
  function touch(): void {
    const { entry, state } = latest.current
    if (entry?.kind === 'card' && state.touched !== entry.id) patch({ touched: entry.id })
  }

  return { detailsOf, setDetail, setWords, touch }
}

export type RunDrafts = ReturnType<typeof runDrafts>
