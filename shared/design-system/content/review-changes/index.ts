export {
  acceptSuggestions,
  type ChangeAnswers,
  type ChangeItem,
  type ChangePreview,
  canCommitChanges,
  unansweredQuestions,
} from './preview'
export { ReviewChanges, type ReviewChangesProps } from './review-changes'
