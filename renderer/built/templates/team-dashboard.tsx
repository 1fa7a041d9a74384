/*
 * Shows one team's KPI board, or an invitation while useKpis gives nothing. KpiBoard takes no
 * props, so the value read here only decides which of the two is drawn.
 */
import { KpiBoard, useKpis, useTeam } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Invitation, Page, QuietLink } from './pieces/page'

export default function TeamDashboard() {
  const team: SiteData['team'] = useTeam()
  const kpis: SiteData['kpis'] = useKpis()
  return (
    <Page title={team.name ? `${team.name}: numbers` : 'Numbers'}>
      {kpis ? <KpiBoard /> : <Invitation icon="layout-dashboard" line="This team has no numbers yet." />}
      <p>
        <QuietLink href={team.href}>Back to the team</QuietLink>
      </p>
    </Page>
  )
}
