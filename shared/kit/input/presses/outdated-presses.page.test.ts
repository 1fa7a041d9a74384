import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import './outdated-presses'

test.for([
  ['both halves', 'the words of a box', '<label><input type="checkbox"> Press</label>', 2],
  ['both halves', 'a switch', '<button role="switch" aria-checked="false">Press</button>', 2],
  ['both halves', 'a chip', '<button aria-pressed="false">Press</button>', 2],
  ['both halves', 'a summary', '<details><summary>Press</summary>No note yet.</details>', 2],
  ['only the first half', 'a button that opens a menu', '<button aria-haspopup="menu">Press</button>', 1],
] as const)('%s of a double press on %s count', async ([, , markup, presses]) => {
  const place = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => place.remove())
  place.innerHTML = `<button>Elsewhere</button><p>${markup}</p>`
  // Else these could be the third and fourth press at the place of the test before.
  await userEvent.click(page.getByText('Elsewhere'))
  const pressed: unknown[] = []
  place.addEventListener('click', ({ target }) => {
    if (!(target instanceof HTMLLabelElement)) pressed.push(target)
  })
  await userEvent.dblClick(page.getByText('Press'))
  expect(pressed).toHaveLength(presses)
})
