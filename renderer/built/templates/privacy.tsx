/*
 * Draws a fixed privacy text in three parts and closes with the contact piece. The company's name
 * from useCompany is the one value that varies; it goes into the page's line and into the
 * paragraph on who sees the data. The statements are literal markup, so a change in what the site
 * keeps has to be written here by hand.
 */
import { useCompany } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { Page, Part } from './pieces/page'

export default function Privacy() {
  const company: SiteData['company'] = useCompany()
  return (
    <Page title="Privacy" line={`How ${company.name} treats what you tell it.`}>
      <Part title="What is kept">
        <ul className="flex max-w-prose list-disc flex-col gap-1.5 ps-5">
          <li>What you send through a form, write in a message or upload.</li>
          <li>Your name and email address, when you have an account here.</li>
          <li>Your appointments, bills and documents with us.</li>
        </ul>
      </Part>
      <Part title="Who sees it">
        <p className="max-w-prose">
          The people of {company.name} who need it for their work with you. The site is run by Quendal, which keeps it
          for us.
        </p>
      </Part>
      <Part title="What you can ask for">
        <p className="max-w-prose">Ask us at any time what we keep about you, and to correct or delete it.</p>
      </Part>
      <Contact />
    </Page>
  )
}
