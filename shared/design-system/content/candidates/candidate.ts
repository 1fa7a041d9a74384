import { formatCount } from '@quendal/kit/format'
import type { ReactNode } from 'react'

/** One possible match of a person, a company or a profile. */
export interface Candidate {
  readonly id: string
  readonly name?: string
  /** Such as "@jane". */
  readonly handle?: string
  readonly followers?: number
  readonly followersLabel?: string
  readonly imageUrl?: string
  /** "contain" shows the whole of a logo. */
  readonly imageFit?: 'contain' | 'cover'
  /** Stands in for a picture. */
  readonly mark?: ReactNode
  /** On the corner of the picture. */
  readonly badge?: ReactNode
  readonly verified?: boolean
  /** Where it was found. */
  readonly platform?: string
  readonly detail?: string
  readonly bio?: string
  readonly href?: string
}

/** In UTF-16 units. */
export const NAME_CLAMP_CHARS = 64
const SHORTEST_CUT = NAME_CLAMP_CHARS * 0.4

export const formatAudience = (count: unknown): string => formatCount(count, { style: 'compact' })

export const candidateLabel = ({ name, handle }: Candidate): string => name || handle || 'Unnamed'

const segmentsOf = (text: string) => new Intl.Segmenter().segment(text)

export function candidateInitial({ name, handle }: Candidate): string {
  const text = (name || handle || '').replace(/^@/, '').trim()
  const [first] = segmentsOf(text.slice(0, NAME_CLAMP_CHARS))
  return first?.segment.toUpperCase() ?? '?'
}

/** A long name up to a blank, or else up to a whole character. */
export function clampName(label: string): string {
  if (label.length <= NAME_CLAMP_CHARS) return label
  const blank = label.slice(0, NAME_CLAMP_CHARS + 1).search(/\s\S*$/)
  const character = segmentsOf(label.slice(0, 2 * NAME_CLAMP_CHARS)).containing(NAME_CLAMP_CHARS)
  const end = blank > SHORTEST_CUT ? blank : (character?.index ?? NAME_CLAMP_CHARS)
  return `${label.slice(0, end).replace(/[\s,;:.\-–—]+$/, '')}…`
}

/** The candidate's own address, which may be given without its scheme. */
export const candidateAddress = ({ href }: Candidate): string | undefined =>
  !href || /^https?:\/\//i.test(href) ? href : `https://${href}`
