/*
 * Tells the visitor that the page is still being made. The way on is a link to nav.home from
 * useNav, with the contact piece below it.
 */
import { useNav } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { Page, PrimaryLink } from './pieces/page'

export default function UnderConstruction() {
  const nav: SiteData['nav'] = useNav()
  return (
    <Page title="This page is being made" line="It will be here soon.">
      <p>
        <PrimaryLink href={nav.home}>Go to the first page</PrimaryLink>
      </p>
      <Contact />
    </Page>
  )
}
