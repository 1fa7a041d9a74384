/*
 * Draws the workspace's first page from five hooks: a greeting, the day's work, the section cards,
 * the numbers and a list of tools. Without a first name the title is the label of the current
 * place. Missing sections are answered with an invitation, while missing numbers drop their part,
 * heading included.
 */
import { KpiBoard, MyDay, useKpis, useNav, useSections, useSite, useViewer } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows, SectionCards } from './pieces/lists'
import { Invitation, Page, Part } from './pieces/page'

export default function Workspace() {
  const nav: SiteData['nav'] = useNav()
  const viewer: SiteData['viewer'] = useViewer()
  const sections: SiteData['sections'] = useSections()
  const kpis: SiteData['kpis'] = useKpis()
  // Read for the tools only, which show when viewer.related holds. Customers and People and leave
  // then stand there in any case; the other rows each need their own address, so the list never
  // becomes empty.
  const site: SiteData['site'] = useSite()
  return (
    <Page title={viewer.firstName ? `Hello, ${viewer.firstName}` : nav.here.label} line="Where we work together.">
      <MyDay />
      {sections.length > 0 ? (
        <SectionCards sections={sections} />
      ) : (
        <Invitation
          icon="app-window"
          line="Nothing has been set up here yet. An administrator can add the first section."
        />
      )}
      {kpis && (
        <Part title="Our numbers">
          <KpiBoard />
        </Part>
      )}
      {viewer.related && (
        <Part title="Tools">
          <Rows>
            {site.dailyCloseHref && <Row icon="clipboard-check" title="Daily close" href={site.dailyCloseHref} />}
            {site.appointmentsHref && <Row icon="calendar-days" title="Appointments" href={site.appointmentsHref} />}
            {site.newHrefs && <Row icon="user" title="New contact" href={site.newHrefs.contact} />}
            <Row icon="users" title="Customers" href={site.moduleHrefs.crm} />
            <Row icon="clipboard-list" title="People and leave" href={site.moduleHrefs.hr} />
            {site.hubHref && <Row icon="layout-dashboard" title="Hub" href={site.hubHref} />}
          </Rows>
        </Part>
      )}
    </Page>
  )
}
