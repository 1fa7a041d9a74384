import { artifactTagsToFences } from '@quendal/rich-content/copy/artifact-fences'
import { withoutComments } from './without-comments'
import { withoutUnseenMarkup } from './without-unseen-markup'

/** The markdown of an answer without what no answer shows. Artifacts are opened first, since some of them hold prose. */
export const shownMarkdown = (markdown: string): string =>
  withoutUnseenMarkup(withoutComments(artifactTagsToFences(markdown)))
