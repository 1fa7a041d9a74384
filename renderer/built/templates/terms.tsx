/*
 * Draws fixed terms in two parts and ends with the contact piece. Only the company's name, read
 * through useCompany, varies, and it stands in the page's line. The rules themselves are literal
 * markup, so they read the same for whichever company the template is drawn.
 */
import { useCompany } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { Page, Part } from './pieces/page'

export default function Terms() {
  const company: SiteData['company'] = useCompany()
  return (
    <Page title="Terms" line={`What holds when you use the site of ${company.name}.`}>
      <Part title="This site">
        <ul className="flex max-w-prose list-disc flex-col gap-1.5 ps-5">
          <li>You may read and use it for your dealings with us.</li>
          <li>Keep your sign-in to yourself. What is done with it counts as done by you.</li>
          <li>Send us only what you may pass on.</li>
        </ul>
      </Part>
      <Part title="Orders and appointments">
        <p className="max-w-prose">
          What we agree on with you, in an offer, a contract or a booking, comes before what stands here.
        </p>
      </Part>
      <Contact />
    </Page>
  )
}
