/*
 * Shows the sections from useSections as cards, or an invitation to have the first one added when
 * the list is empty. Unlike workspace-v2.tsx it reads no other data, so it has no greeting,
 * numbers or tools.
 */
import { useSections } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { SectionCards } from './pieces/lists'
import { Invitation, SectionPage } from './pieces/page'

export default function Workspace() {
  const sections: SiteData['sections'] = useSections()
  return (
    <SectionPage line="Where we work together.">
      {sections.length > 0 ? (
        <SectionCards sections={sections} />
      ) : (
        <Invitation
          icon="app-window"
          line="Nothing has been set up here yet. An administrator can add the first section."
        />
      )}
    </SectionPage>
  )
}
