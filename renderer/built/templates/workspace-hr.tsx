/*
 * Explains that contracts and leave are handled on the web site and links there. The address is
 * site.moduleHrefs.hr from useSite, and the link is drawn without a check for it.
 */
import { useSite } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Invitation, Page, PrimaryLink } from './pieces/page'

export default function WorkspaceHr() {
  const site: SiteData['site'] = useSite()
  return (
    <Page title="People and leave" line="Contracts, holidays and sick days.">
      <Invitation icon="clipboard-list" line="This part opens on the web site.">
        <PrimaryLink href={site.moduleHrefs.hr}>Open people and leave</PrimaryLink>
      </Invitation>
    </Page>
  )
}
