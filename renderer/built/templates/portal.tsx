/*
 * Gathers on one page what the other portal pages show in parts: sections, forms, appointments,
 * messages and requests. Four hooks supply the data, and the blocks get their share of it as
 * props, except YourPortal, which takes none. Most of it disappears by itself when its list is
 * empty.
 */
import { useMine, useNav, useSections, useViewer, YourPortal } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { SectionCards } from './pieces/lists'
import { Appointments, FormsToFillIn, Messages, SentRequests } from './pieces/mine'
import { Invitation, Part, PrimaryLink, SectionPage } from './pieces/page'

export default function Portal() {
  const nav: SiteData['nav'] = useNav()
  // Being signed out adds the invitation at the top but holds back none of the blocks below it.
  const viewer: SiteData['viewer'] = useViewer()
  const sections: SiteData['sections'] = useSections()
  // Messages draws its frame even for an empty list, so its length is tested here. FormsToFillIn,
  // Appointments and SentRequests cope with empty lists themselves; Appointments still shows when
  // there is only a bookHref.
  const mine: SiteData['mine'] = useMine()
  // Used only together with signedIn, so a signed-out visitor reads the invitation and not the
  // closing line as well.
  const isEmpty =
    sections.length === 0 && mine.lists.length === 0 && mine.messages.length === 0 && mine.appointments.length === 0
  return (
    <SectionPage line="All that we do for you, in one place.">
      {!viewer.signedIn && (
        <Invitation icon="user" line="Sign in to see what is yours.">
          <PrimaryLink href={nav.signInHref}>Sign in</PrimaryLink>
        </Invitation>
      )}
      {sections.length > 0 && <SectionCards sections={sections} />}
      <FormsToFillIn forms={mine.forms} />
      <YourPortal />
      <Appointments appointments={mine.appointments} bookHref={mine.bookHref} />
      {mine.messages.length > 0 && (
        <Part title="Latest messages">
          <Messages messages={mine.messages} />
        </Part>
      )}
      <SentRequests lists={mine.lists} />
      {viewer.signedIn && isEmpty && (
        <p className="text-muted-foreground text-sm">As soon as we have something new for you, it shows here.</p>
      )}
    </SectionPage>
  )
}
