export type { ProposalSource, WriteOptions, WriteResult } from '@quendal/design-system/deck-answers/source'
export {
  type AnswerDeckSourceOptions,
  useAnswerDeckSource,
} from '@quendal/design-system/deck-answers/use-answer-deck-source'
export type { AnswerDetail, Choice, Proposal } from '@quendal/design-system/deck-rules/records'
export { AnswerDeck, type AnswerDeckProps } from './answer-deck'
