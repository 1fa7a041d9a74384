import { JOINERS } from '@quendal/kit/unseen-text'
import { expect, onTestFinished, test } from 'vitest'
import { inert } from '../testing/inert'
import { keepRowLooks } from './row-looks'

const noteRules = keepRowLooks(document, JOINERS)

const RULES = `:root { --mark: rgb(255, 255, 0) }
  .note .mark { background: var(--mark); position: fixed; inset: 0 }
  @media all { .late { color: rgb(255, 0, 0) } }
  .mark { color: rgb(0, 0, 255) }`

test('words that somebody has marked in a row look so where the page shows them, and lie where they stand', () => {
  const sheet = document.head.appendChild(document.createElement('style'))
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => {
    sheet.remove()
    list.remove()
  })
  sheet.textContent = RULES
  noteRules()
  list.innerHTML = `<li class="note">${inert('<b class="mark late">Tea</b>')}</li>`
  const { backgroundColor, color, position } = getComputedStyle(list.querySelector('b') as Element)
  expect([backgroundColor, color, position]).toEqual(['rgb(255, 255, 0)', 'rgb(0, 0, 255)', 'static'])
  expect(list.querySelector('.mark')).toBeNull()
})
