import { withoutUnseenText } from '@quendal/kit/unseen-text'
import { artifactTagsToFences } from '@quendal/rich-content/copy/artifact-fences'
import { withHeldImages } from '@quendal/rich-content/copy/held-images'
import { splitProperties } from '@quendal/rich-content/front-matter/split-front-matter'
import { scanContentSource } from '@quendal/rich-content/scanner'
import { prepareSource } from '../prepare-source'
import { changesBefore } from './changes-before'
import { ANSWER } from './drawn-places'
import { changed } from './places'
import { unseenParts } from './unseen-parts'

/** The text with blanks in the places of values and open artifacts, which answers draw by themselves. */
function withoutValues(text: string): string {
  if (!/"__kind"|<artifact/.test(text)) return text
  return scanContentSource(text)
    .map(({ islandType, meta, raw }) =>
      (islandType === 'json' && meta.kind) || meta.tag === 'artifact' ? raw.replace(/[^\r\n]/g, ' ') : raw,
    )
    .join('')
}

function withShownProse(written: string): string {
  const text = withoutValues(written)
  const source = prepareSource(text, ANSWER)
  const changes = unseenParts(source)
  if (changes.length === 0) return written
  const before = changesBefore(changes, source, text)
  if (before) return changed(written, before)
  const prepared = prepareSource(written, ANSWER)
  return changed(prepared, unseenParts(prepared))
}

/**
 * The markdown with what its answer shows, and nothing else: whoever copies a letter would send along what a model has noted
 * elsewhere in it, or was made to. Artifacts are opened first, since some of them hold prose.
 */
export const shownMarkdown = (markdown: string): string =>
  withShownProse(artifactTagsToFences(withoutUnseenText(markdown)))

/** The same for documents, which are told by their settings what they look like, and name their artifacts. */
export function shownDocument(markdown: string): string {
  const settings = splitProperties(markdown)?.raw ?? ''
  const body = markdown.slice(settings.length)
  if (!body.includes('<artifact')) return settings + withShownProse(body)
  const parts = scanContentSource(body).map(({ meta, raw }) => {
    const prose = meta.tag === 'artifact' ? artifactTagsToFences(raw) : ''
    // Any other artifact is a fence by now.
    return prose.trim() !== '' && raw.includes(prose) ? raw.replace(prose, () => withShownProse(prose)) : raw
  })
  return settings + withShownProse(parts.join(''))
}

/** As it leaves for a file or another program: pictures that wait on the screen are links there, too. */
export const markdownToSend = (markdown: string): string => withHeldImages(shownMarkdown(markdown))
