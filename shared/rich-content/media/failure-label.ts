/**
 * Builds the short phrase that tells people why media don't show: `img` with `deleted` gives
 * "Image archived", an unlisted or absent reason gives "Image failed to load", and error text
 * follows a colon.
 */
export type MediaElementType = 'img' | 'video' | 'audio'

const NOUNS: Readonly<Record<MediaElementType, string>> = { img: 'Image', video: 'Video', audio: 'Audio' }

const WORDS = new Map([
  ['deleted', 'archived'],
  ['not_found', 'not found'],
  ['access_denied', 'not shared with you'],
  ['not_previewable', "can't preview here"],
])

/** What became of the media, as people say it. */
export function mediaFailureLabel(type: MediaElementType, reason?: string | null, error?: string | null): string {
  const label = `${NOUNS[type]} ${WORDS.get(reason ?? '') ?? 'failed to load'}`
  return error ? `${label}: ${error}` : label
}
