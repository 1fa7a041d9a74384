/*
 * Puts the contact details first and then the answers placed in this section, or a line saying
 * there are none.
 */
import { Contact } from './pieces/contact'
import { SectionPage } from './pieces/page'
import { PlacedItems } from './pieces/placed'

export default function PortalSupport() {
  return (
    <SectionPage line="How to reach us, and answers to common questions.">
      <Contact />
      <PlacedItems icon="life-buoy" empty="No answers have been written down yet. Ask us, and we may write yours." />
    </SectionPage>
  )
}
