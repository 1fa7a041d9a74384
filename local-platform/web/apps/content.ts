import { ownValue } from '@quendal/kit/own-key'
import { html } from 'hono/html'
import { DEMO_APPS } from '../../demo'
import { originOf } from '../../hosts'
import type { Markup } from '../pages/layout'
import { article, chapters, checklist, figures, notepad, permissionButtons, table } from './parts'
import type { App } from './store'

/** An app's pages by their titles, the start page first. `here` is the address being answered. */
type Pages = (here: string, prefix: string) => Readonly<Record<string, Markup | Markup[]>>

const tasks = (items?: string[]) => html`<div class="card">${checklist(items)}</div>`

const team: Pages = () => ({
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
})

const CONTENT: Readonly<Record<string, Pages>> = {
  [DEMO_APPS.orderDesk.id]: () => ({
    Orders: [
      figures({ Open: '18', Packed: '7', 'Shipped today': '31' }),
      table(
        'Order|Customer|Status|Amount',
        '12500|Café Émile|Open|€780',
        '12499|Fjord Foods|Packed|€643',
        '12498|Hillside Hotel|Packed|€506',
        '12497|Zest Catering|Shipped|€369',
        '12496|Alder & Finch|Shipped|€232',
      ),
    ],
    Customers: table(
      'Customer|City|Orders',
      'Alder & Finch|Bristol|208',
      'Café Émile|Lyon|209',
      'Fjord Foods|Bergen|208',
      'Hillside Hotel|Graz|208',
      'Zest Catering|Porto|207',
    ),
  }),
  [DEMO_APPS.fieldNotes.id]: () => ({
    Today: notepad('Note'),
    Visits: [
      article('Birchwood Deli, Leeds', 'They would take a second delivery each week if it came before nine.'),
      article('Isola Verde, Trieste', 'The new cold room is ready. Send the autumn catalogue.'),
    ],
  }),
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
  [DEMO_APPS.salesBoard.id]: (here) => ({
    Sales: [
      figures({ 'This month': '€84,200', Orders: '241', 'New customers': '3' }),
      html`<iframe title="Sales by month" src="${originOf('widgets', here)}/embed/sales"></iframe>`,
    ],
    Partners: [
      html`<p class="quiet">The frame below comes from a site that this app does not list. My Orvek leaves it empty.</p>`,
      html`<iframe title="A partner’s offer" src="${originOf('elsewhere', here)}/embed/offer"></iframe>`,
    ],
  }),
  [DEMO_APPS.stockScanner.id]: () => ({
    Scan: permissionButtons(),
    Stock: table(
      'Article|Shelf|In stock',
      'Olive oil, 1 l|A 4|312',
      'Rye crackers|B 1|48',
      'Sea salt, 500 g|B 7|1,140',
    ),
  }),
  [DEMO_APPS.handbook.id]: (_here, prefix) => ({
    Chapters: chapters(prefix, {
      Welcome: 'We buy good food from small makers and bring it to shops and kitchens all over Europe.',
      Holidays: 'Everybody has thirty days a year. Tell your team two weeks ahead.',
      Travel: 'Take the train where it takes less than six hours, and keep the receipts.',
    }),
  }),
  [DEMO_APPS.yearlyReport.id]: () => ({
    'The year': [
      figures({ Sales: '€1.3 m', Orders: '2,500', Customers: '12' }),
      table(
        'Quarter|Orders|Sales',
        'First|540|€281,000',
        'Second|610|€317,000',
        'Third|635|€330,000',
        'Fourth|715|€372,000',
      ),
    ],
  }),
  [DEMO_APPS.expenses.id]: () => ({
    Claims: table('For|Status|Amount', 'Train to Lyon|Paid|€128', 'Hotel, Zürich fair|Waiting|€340'),
  }),
  [DEMO_APPS.northwindHome.id]: () => ({
    News: [
      article('The warehouse moves in May', 'The new hall has twice the cold storage and a ramp for every van.'),
      article('The autumn catalogue is out', 'Forty new articles from eleven makers.'),
    ],
    Offices: table('Office|Opens|People', 'Malmö|8:00|11', 'Leeds|8:30|5'),
  }),
  [DEMO_APPS.northwindTeam.id]: team,
  [DEMO_APPS.harborTeam.id]: team,
  [DEMO_APPS.harborPortal.id]: () => ({
    Bookings: table('Boat|Day|Price', 'Marigold|Saturday|€180', 'Petrel|Sunday|€140'),
    Contact: notepad('Your draft to the harbor office'),
  }),
}

/** An app that somebody made is a checklist. */
export const pagesOf = (app: App): Pages => ownValue(CONTENT, app.id) ?? (() => ({ Checklist: tasks() }))
