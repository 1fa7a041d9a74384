/*
 * Draws a link that looks like a quiet button, named by its aria-label because it shows nothing
 * but an icon.
 */
import { Button } from '@quendal/design-system/control-button'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { ExternalLinkGlyph } from '@quendal/icons/glyphs'
import { type Candidate, candidateAddress, candidateLabel } from './candidate'

/** Opens the candidate's own page in a new tab. */
export function CandidateLink({ candidate }: { candidate: Candidate }) {
  const address = candidateAddress(candidate)
  // A missing or empty href leaves nowhere to lead, so nothing is drawn.
  if (!address) return null
  return (
    <Button asChild variant="quiet" icon={<ExternalLinkGlyph />} aria-label={`Open ${candidateLabel(candidate)}`}>
      <OutboundLink href={address} />
    </Button>
  )
}
