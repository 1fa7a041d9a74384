/*
 * Builds the site that stands for the world outside the platform: a chart to embed, icons of web
 * sites, map tiles, and one plain page for other paths. That page is registered last, because
 * routes are tried in order and `*` would take each GET request before them.
 */
import { html } from 'hono/html'
import { mapTile } from './map-tile'
import { page } from './pages/layout'
import { site } from './site'

/** How high the bars of the last months are. */
const SALES = [46, 52, 49, 63, 71, 68, 77, 84]

/**
 * Without a day the date is the first of the month, so one month back from 31 March is February
 * and does not roll over. Month -1 is December of the year before.
 */
function monthAgo(months: number): string {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth() - months).toLocaleDateString('en', { month: 'short' })
}

/** Stands for the icon of any web site: its first letter. */
const siteIcon = (host = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 64 64"><rect width="64" height="64" rx="14" fill="hsl(${(host.length * 47) % 360} 55% 42%)"/><text x="32" y="44" font-family="sans-serif" font-size="36" fill="white" text-anchor="middle">${/[a-z0-9]/i.exec(host)?.[0].toUpperCase() ?? '?'}</text></svg>`
const ICON_HEADERS = { 'content-type': 'image/svg+xml' }

/** Somebody else's web site: what apps frame, and where links lead that leave an app. */
export const outsideHost = () =>
  site()
    .get('/embed/sales', (c) => {
      // Labels run from eight months ago to last month, so the current month has no bar.
      const bars = SALES.map(
        (height, place) =>
          html`<div class="quiet"><i style="height: ${height}%"></i>${monthAgo(SALES.length - place)}</div>`,
      )
      return c.html(
        page(
          'Sales by month',
          html`<main class="framed stack"><h2>Sales by month</h2><div class="bars">${bars}</div></main>`,
        ),
      )
    })
    .get('/s2/favicons', (c) => c.body(siteIcon(c.req.query('domain')), 200, ICON_HEADERS))
    .get('/ip3/:host', (c) => c.body(siteIcon(c.req.param('host')), 200, ICON_HEADERS))
    .get('/tiles/:zoom{[0-9]+}/:column{[0-9]+}/:row{[0-9]+\\.png}', (c) => {
      const { zoom, column, row } = c.req.param()
      // `parseInt` stops at the dot: `23.png` gives 23, where `Number` would give NaN.
      const tile = mapTile(Number(zoom), Number(column), Number.parseInt(row, 10))
      return c.body(tile, 200, { ...ICON_HEADERS, 'access-control-allow-origin': '*' })
    })
    .get('*', (c) =>
      c.html(
        page(
          'Another site',
          html`<main class="alone stack"><h1>Another site</h1><p class="quiet">This page belongs to no app, so it belongs in your browser.</p></main>`,
        ),
      ),
    )
