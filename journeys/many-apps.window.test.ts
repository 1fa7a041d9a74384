import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { eventually, found, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()
const sharedLink = (app: string) => `${platform.settings.web}/app/${app}`

test('many apps: the strip by mouse and keyboard, Add App, the chat, and the last app is back', async () => {
  const computer = await newComputer()
  const { home, desktop } = computer
  const areaOf = async (title: string) => desktop.areaOf(await desktop.window(title))
  computer.start()
  await computer.signIn(ada)
  const handbook = await computer.openApp('Handbook', ada)
  const place = await areaOf('Handbook')

  // With the mouse. The chosen app takes the window's place.
  const notes = computer.window('Field Notes')
  await handbook.press('Switch app')
  await handbook.press('Field Notes')
  await notes.showsAppTo(ada)
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME])
  await eventually(() => areaOf('Field Notes')).toEqual(place)
  await notes.fill('Note', 'Call Birchwood')

  // With the keyboard. The first time, Escape closes the list without a choice.
  const orders = computer.window('Order Desk')
  await notes.press('Switch app')
  await notes.hasKeyboardOn('Field Notes Northwind Traders')
  await notes.keys('Escape')
  await notes.hasKeyboardOn('Note')
  await notes.keys('Tab')
  await eventually(() => notes.texts('#current:focus-visible')).toEqual(['Field Notes'])
  await notes.keys('Return')
  await notes.hasKeyboardOn('Field Notes Northwind Traders')
  const rows = await found('the list', () => notes.texts('[role=option] .name'))
  const steps = rows.indexOf('Order Desk') - rows.indexOf('Field Notes')
  await notes.keys(...Array<string>(Math.abs(steps)).fill(steps > 0 ? 'Down' : 'Up'))
  await notes.hasKeyboardOn('Order Desk Northwind Traders')
  await notes.keys('Return')
  await orders.showsAppTo(ada)
  // What is written in the other window and not sent is still there.
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME, 'Order Desk'])
  await eventually(() => areaOf('Order Desk')).toEqual(place)

  // Whoever asks for the chat can write there as soon as it has come.
  await orders.keys('ctrl+j')
  await orders.shows(/Chat.*Northwind Traders.*Hello Ada, ask me about Order Desk/)
  await eventually(() => orders.texts('textarea:focus')).toEqual([''])
  await desktop.type('How many orders are open?')
  await eventually(() => orders.texts('textarea')).toEqual(['How many orders are open?'])
  await orders.keys('ctrl+j')
  await eventually(() => orders.texts('h1')).toEqual(['Orders'])
  await orders.hasKeyboardOn('')

  await orders.press('Switch app')
  await orders.press('Home')
  await eventually(() => computer.titleInFront()).toBe(HOME)
  await orders.press('Switch app')
  await orders.press('Add App')
  const addApp = computer.window('Add App')
  await addApp.hasKeyboardOn('App link')
  await platform.control.addFault({ path: '/api/company-app/apps/payroll', answer: { kind: 'status', status: 403 } })
  for (const [text, sentence] of [
    ['some words', 'Not an app link.'],
    [sharedLink('nobody-made-this'), 'No app at this link.'],
    [sharedLink('payroll'), 'This app isn’t open to you.'],
  ] as const) {
    await addApp.fill('App link', text)
    await addApp.keys('Return')
    await eventually(() => addApp.texts('[data-link-error]')).toEqual([sentence])
  }
  await addApp.fill('App link', sharedLink('field-notes'))
  await addApp.press('Add')
  await eventually(() => notes.texts('textarea')).toEqual(['Call Birchwood'])
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME, 'Order Desk'])
  await eventually(() => computer.appsInMenu()).toEqual(['Field Notes', 'Handbook', 'Order Desk'])

  await computer.quit(notes)
  computer.start()
  await eventually(() => notes.texts('textarea')).toEqual(['Call Birchwood'])
  await home.shows(ada.email)
  await eventually(() => computer.titles()).toEqual(['Field Notes', HOME])
  await eventually(() => computer.titleInFront()).toBe(HOME)
  expect(computer.recorded()).toEqual([])
})
