import { artifactTagsToFences } from '@quendal/rich-content/copy/artifact-fences'
import { withHeldImages } from './held-images'
import { withoutComments } from './without-comments'
import { withoutUnseenMarkup } from './without-unseen-markup'

/** The markdown of an answer without what no answer shows. Artifacts are opened first, since some of them hold prose. */
export const shownMarkdown = (markdown: string): string =>
  withoutUnseenMarkup(withoutComments(artifactTagsToFences(markdown)))

/** As it leaves for a file or another program: pictures that wait on the screen are links there, too. */
export const markdownToSend = (markdown: string): string => withHeldImages(shownMarkdown(markdown))
