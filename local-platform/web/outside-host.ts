import { html } from 'hono/html'
import { page } from './pages/layout'
import { site } from './site'

const SALES = { Jan: 46, Feb: 52, Mar: 49, Apr: 63, May: 71, Jun: 68, Jul: 77, Aug: 84 }

/** Somebody else's web site: what apps frame, and where links lead that leave an app. */
export const outsideHost = () =>
  site()
    .get('/embed/sales', (c) => {
      const bars = Object.entries(SALES).map(
        ([month, height]) => html`<div class="quiet"><i style="height: ${height}%"></i>${month}</div>`,
      )
      return c.html(
        page(
          'Sales by month',
          html`<main class="framed stack"><h2>Sales by month</h2><div class="bars">${bars}</div></main>`,
        ),
      )
    })
    .get('*', (c) =>
      c.html(
        page(
          'Another site',
          html`<main class="alone stack"><h1>Another site</h1><p class="quiet">This page belongs to no app, so it belongs in your browser.</p></main>`,
        ),
      ),
    )
