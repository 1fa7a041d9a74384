import { AccountProfile, useMembership, useNav, useViewer } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Invitation, Part, PrimaryLink, QuietLink, SectionPage } from './pieces/page'

export default function Account() {
  const viewer: SiteData['viewer'] = useViewer()
  const nav: SiteData['nav'] = useNav()
  const membership: SiteData['membership'] = useMembership()
  return (
    <SectionPage>
      {viewer.signedIn ? (
        <AccountProfile className="flex flex-col gap-2 rounded-xl border bg-card p-4" />
      ) : (
        <Invitation icon="user" line="Sign in to see your account.">
          <PrimaryLink href={nav.signInHref}>Sign in</PrimaryLink>
        </Invitation>
      )}
      {membership?.shown && (
        <Part title="Membership">
          <Rows>
            <Row
              title={membership.planName ?? 'No plan'}
              line={membership.renewsLine ?? membership.priceLine}
              end={membership.statusWord}
            />
          </Rows>
          <p className="flex flex-wrap gap-x-5">
            {membership.manageHref && <QuietLink href={membership.manageHref}>Change or end it</QuietLink>}
            {membership.plansHref && <QuietLink href={membership.plansHref}>See all plans</QuietLink>}
          </p>
        </Part>
      )}
      {viewer.signedIn && nav.doors.length > 0 && (
        <Part title="Where you can go">
          <Rows>
            {nav.doors.map((door) => (
              <Row key={door.href} icon="arrow-right" title={door.label} href={door.href} />
            ))}
          </Rows>
        </Part>
      )}
    </SectionPage>
  )
}
