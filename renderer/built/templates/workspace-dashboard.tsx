/*
 * Shows the KPI board, or an invitation while useKpis gives nothing. The board gets no props; the
 * value read here only decides between the two.
 */
import { KpiBoard, useKpis } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Invitation, SectionPage } from './pieces/page'

export default function WorkspaceDashboard() {
  const kpis: SiteData['kpis'] = useKpis()
  return (
    <SectionPage line="How the company is doing.">
      {kpis ? (
        <KpiBoard />
      ) : (
        <Invitation
          icon="layout-dashboard"
          line="There are no numbers yet. Each table that the company keeps shows here."
        />
      )}
    </SectionPage>
  )
}
