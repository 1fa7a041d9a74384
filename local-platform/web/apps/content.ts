/*
 * Holds what the demo apps show, as functions from a request's details to titled pieces of HTML.
 * pagesOf finds an app's function by its id, and appPage calls it anew for each request it lets
 * through, then builds paths and navigation from the titles. Some apps work out their pages from
 * the orders in the database; the rest are fixed text. The markup comes from the helpers in
 * `parts`, which also color states and mark number columns.
 */
import { formatCount, formatMoney } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { html } from 'hono/html'
import { DEMO_APPS } from '../../demo'
import { originOf } from '../../hosts'
import type { Markup } from '../pages/layout'
import type { Orders } from './orders'
import { article, chapters, checklist, figures, notepad, permissionButtons, table } from './parts'
import type { App } from './store'

/**
 * What a page function may know of the request. It gets neither the person nor the database
 * itself.
 */
interface Asked {
  /** The address being answered. */
  readonly here: string
  /** Under which all pages of the app lie. */
  readonly prefix: string
  /**
   * A function and not the rows, so that an app without orders on its pages costs no query.
   */
  readOrders(): Promise<Orders>
}
/**
 * The order of the keys matters: the first title becomes the start page, and the others get their
 * lowercased title as the last part of their path. A title made of digits alone would jump to the
 * front, as JavaScript sorts such keys first.
 */
type ByTitle = Readonly<Record<string, Markup | Markup[]>>

/** An app's pages by their titles, the start page first. */
type Pages = (asked: Asked) => ByTitle | Promise<ByTitle>

/**
 * Takes null because a single order may lack an amount. The sums given to wholeEuros are at least
 * zero rows' worth, never null.
 */
const euros = (amount: number | null) => formatMoney(amount, { currency: 'EUR' })
const wholeEuros = (amount: number) => formatMoney(amount, { currency: 'EUR', digits: 0 })

/**
 * Without items, checklist falls back to its own three.
 */
const tasks = (items?: string[]) => html`<div class="card">${checklist(items)}</div>`

/**
 * Keyed by id, so renaming an app leaves its pages in place.
 */
const CONTENT: Readonly<Record<string, Pages>> = {
  [DEMO_APPS.orderDesk.id]: async ({ readOrders }) => {
    const { statuses, newest, customers, month } = await readOrders()
    // A status that no order has is missing from `statuses`, hence the zeros.
    const { Open = 0, Packed = 0 } = statuses
    return {
      Orders: [
        figures({ Open: formatCount(Open), Packed: formatCount(Packed), 'Sold in 30 days': wholeEuros(month.worth) }),
        table(
          'Order|Customer|Status|Amount',
          ...newest.map(({ name, customer, status, amount }) => [name, customer, status, euros(amount)]),
        ),
      ],
      Customers: table(
        'Customer|City|Orders|Worth',
        ...customers.map(({ name, city, orders, worth }) => [name, city, formatCount(orders), wholeEuros(worth)]),
      ),
    }
  },
  // The text typed under Today stays in the browser's storage for that path; nothing is sent to
  // the server.
  [DEMO_APPS.fieldNotes.id]: () => ({
    Today: notepad('Note'),
    Visits: [
      article('Birchwood Deli, Leeds', 'They would take a second delivery each week if it came before nine.'),
      article('Isola Verde, Trieste', 'The new cold room is ready. Send the autumn catalogue.'),
    ],
  }),
  // Each text is one row, cut at the bars. Hours holds numbers in every row, so table marks that
  // column as one of numbers.
  [DEMO_APPS.shiftPlanner.id]: () => ({
    Shifts: table(
      'Day|Early|Late|Hours',
      'Monday|Ben|Mira|16',
      'Tuesday|Jonas|Ben|16',
      'Wednesday|Ben|Priya|16',
      'Thursday|Mira|Jonas|16',
      'Friday|Priya|Ben|14',
    ),
    Swaps: tasks(['Jonas takes Ben’s late Friday', 'Priya takes Mira’s early Thursday']),
  }),
  // The two pages differ in where their frame comes from. publishedAnswer can name the widgets
  // origin under `frames`, for an app whose `start_page` is 'frames', but it has no entry for the
  // elsewhere origin.
  [DEMO_APPS.salesBoard.id]: async ({ here, readOrders }) => {
    const { month } = await readOrders()
    return {
      Sales: [
        figures({ 'Sold in 30 days': wholeEuros(month.worth), Orders: formatCount(month.orders) }),
        html`<iframe title="Sales by month" src="${originOf('widgets', here)}/embed/sales"></iframe>`,
      ],
      Partners: [
        html`<p class="quiet">The frame below comes from a site that this app does not list. My Orvek leaves it empty.</p>`,
        html`<iframe title="A partner’s offer" src="${originOf('elsewhere', here)}/embed/offer"></iframe>`,
      ],
    }
  },
  // Amounts such as 1,140 count as numbers despite the comma, while a shelf such as A 4 does not.
  [DEMO_APPS.stockScanner.id]: () => ({
    Scan: permissionButtons(),
    Stock: table(
      'Article|Shelf|In stock',
      'Olive oil, 1 l|A 4|312',
      'Rye crackers|B 1|48',
      'Sea salt, 500 g|B 7|1,140',
    ),
  }),
  // The script in chapters rewrites the address in the browser, so it needs the prefix to stay on
  // this app's start page.
  [DEMO_APPS.handbook.id]: ({ prefix }) => ({
    Chapters: chapters(prefix, {
      Welcome: 'We buy good food from small makers and bring it to shops and kitchens all over Europe.',
      Holidays: 'Everybody has thirty days a year. Tell your team two weeks ahead.',
      Travel: 'Take the train where it takes less than six hours, and keep the receipts.',
    }),
  }),
  [DEMO_APPS.yearlyReport.id]: async ({ readOrders }) => {
    const { customers, quarters } = await readOrders()
    // Adds up the same quarters that the table below shows, so the figures and the rows agree.
    // With no quarters the sum is 0.
    const total = (of: 'orders' | 'worth') => quarters.reduce((sum, quarter) => sum + quarter[of], 0)
    return {
      'The last 12 months': [
        figures({
          Sales: wholeEuros(total('worth')),
          Orders: formatCount(total('orders')),
          Customers: formatCount(customers.length),
        }),
        table(
          'Quarter from|Orders|Sales',
          ...quarters.map(({ name, orders, worth }) => [name, formatCount(orders), wholeEuros(worth)]),
        ),
      ],
    }
  },
  // Paid and Waiting are names that table knows as states, so they are shown as such without any
  // markup here.
  [DEMO_APPS.expenses.id]: () => ({
    Claims: table('For|Status|Amount', 'Train to Lyon|Paid|€128', 'Hotel, Zürich fair|Waiting|€340'),
  }),
  // Opening times hold a colon and so are not taken for numbers; the People column is.
  [DEMO_APPS.northwindHome.id]: () => ({
    News: [
      article('The warehouse moves in May', 'The new hall has twice the cold storage and a ramp for every van.'),
      article('The autumn catalogue is out', 'Forty new articles from eleven makers.'),
    ],
    Offices: table('Office|Opens|People', 'Malmö|8:00|11', 'Leeds|8:30|5'),
  }),
  // figures takes finished text, so even plain counts are strings here.
  [DEMO_APPS.northwindTeam.id]: () => ({
    'This week': [
      figures({ 'In today': '14', Away: '2', 'Open tasks': '3' }),
      tasks(['Confirm Friday’s deliveries', 'Welcome the new colleague', 'Book the spring stock count']),
    ],
    People: table(
      'Name|Works in|Phone',
      'Ada Lindqvist|Sales|201',
      'Ben Okafor|Warehouse|214',
      'Mira Sandoval|Accounts|208',
    ),
  }),
  // These phone numbers begin with a plus sign and stay plain text, unlike the short ones of the
  // other team, which count as numbers.
  [DEMO_APPS.harborTeam.id]: () => ({
    'This week': [
      figures({ 'In today': '3', Away: '1', 'Boats on land': '9' }),
      tasks(['Grease the crane', 'Order blades for the rudder', 'Put up the new tide table']),
    ],
    People: table(
      'Name|Shift|Phone',
      'Juno Park|Early|+1 206 555 0120',
      'Noor Haddad|Early|+1 206 555 0100',
      'Sal Whitaker|Late|+1 206 555 0121',
    ),
  }),
  [DEMO_APPS.harborPortal.id]: () => ({
    Bookings: table('Boat|Day|Price', 'Marigold|Saturday|$180', 'Petrel|Sunday|$140'),
    Contact: notepad('Your draft to the harbor office'),
  }),
}

/** An app that somebody made is a checklist. */
export const pagesOf = (app: App): Pages => ownValue(CONTENT, app.id) ?? (() => ({ Checklist: tasks() }))
