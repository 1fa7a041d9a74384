import { useMembership, useNav } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Invitation, Part, PrimaryLink, QuietLink, SectionPage } from './pieces/page'

export default function PortalBilling() {
  const nav: SiteData['nav'] = useNav()
  const membership: SiteData['membership'] = useMembership()
  const portal = nav.footer.find((item) => item.path.endsWith('/portal'))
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
      <Invitation icon="receipt" line="Your bills stand on the first page of your portal, each with a way to pay it.">
        {portal && <PrimaryLink href={portal.path}>See your bills</PrimaryLink>}
      </Invitation>
    </SectionPage>
  )
}
