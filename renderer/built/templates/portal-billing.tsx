/*
 * Shows the membership, if there is one to show, and below it whatever YourPortal draws.
 */
import { useMembership, YourPortal } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Part, QuietLink, SectionPage } from './pieces/page'

export default function PortalBilling() {
  const membership: SiteData['membership'] = useMembership()
  // The optional chaining covers a missing membership as well as one that is not to be shown. The
  // row prefers the line about renewal and falls back to the price. The link to change or end it
  // needs a manageHref.
  return (
    <SectionPage line="What you owe us, and paying it.">
      {membership?.shown && (
        <Part title="Membership">
          <Rows>
            <Row
              title={membership.planName ?? 'No plan'}
              line={membership.renewsLine ?? membership.priceLine}
              end={membership.statusWord}
            />
          </Rows>
          {membership.manageHref && (
            <p>
              <QuietLink href={membership.manageHref}>Change or end it</QuietLink>
            </p>
          )}
        </Part>
      )}
      <YourPortal />
    </SectionPage>
  )
}
