// The comments, private notes and links of a record.
export { type CommentThreads, commentAuthorOf, readCommentThreads } from './comments'
export type {
  Anchor,
  AnnotationAuthor,
  AnnotationItem,
  AnnotationReply,
  AnnotationSource,
  CommentThread,
  PrivateNote,
  RecordLink,
} from './items'
export { readHighlightsAndLinks, type TitlesLookup } from './notes-and-links'
export {
  type AnnotationSnapshot,
  annotationsKeyOf,
  type RefreshOptions,
  refreshAnnotations,
  rereadAnnotations,
  useAnnotations,
} from './record-annotations'
