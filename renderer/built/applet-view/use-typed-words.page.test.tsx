import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { AppletChannels } from './channels'
import { useTypedWords } from './use-typed-words'

type Organization = Parameters<typeof useTypedWords>[0]['organization']

const renderersOf = (): AppletChannels => ({
  appletChannel: () => Promise.reject(new Error('No applet is asked for.')),
  renderApplet: () => null,
  close() {},
})

test('what was typed in one organization is there again when the person comes back to it', async () => {
  const working = { in: 'northwind' }
  const organization = { current: () => working.in } as Organization
  const renderers = { northwind: renderersOf(), harbor: renderersOf(), northwindAgain: renderersOf() }
  function Page({ shown }: { shown: keyof typeof renderers }) {
    useTypedWords({ userId: 'ada', organization }, '/', renderers[shown])
    return <input key={shown} aria-label="Place" />
  }
  const field = page.getByLabelText('Place')
  const { rerender } = await render(<Page shown="northwind" />)
  await field.fill('Birchwood Deli')

  working.in = 'harbor'
  // The applet is still that of the former organization.
  await rerender(<Page shown="northwind" />)
  await rerender(<Page shown="harbor" />)
  await expect.element(field).toHaveValue('')
  await field.fill('Quay 3')

  working.in = 'northwind'
  await rerender(<Page shown="harbor" />)
  await rerender(<Page shown="northwindAgain" />)
  await expect.element(field).toHaveValue('Birchwood Deli')
})
