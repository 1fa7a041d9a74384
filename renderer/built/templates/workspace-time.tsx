/*
 * Shows the placed plans and, below them, a link to all appointments. The link and its paragraph
 * are left out when useSite gives no appointmentsHref, so no dead link appears.
 */
import { useSite } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { QuietLink, SectionPage } from './pieces/page'
import { PlacedItems } from './pieces/placed'

export default function WorkspaceTime() {
  const site: SiteData['site'] = useSite()
  return (
    <SectionPage line="Who is there, and when.">
      <PlacedItems icon="clock" empty="No plan is here yet." />
      {site.appointmentsHref && (
        <p>
          <QuietLink href={site.appointmentsHref}>See all appointments</QuietLink>
        </p>
      )}
    </SectionPage>
  )
}
