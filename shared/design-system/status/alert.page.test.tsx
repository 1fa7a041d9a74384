/*
 * Checks in a browser page how several design system parts behave once they are rendered: alerts,
 * avatars, accordions and the adaptive overlay. Each test renders its own small tree and reads the
 * result from the page, since picture loading, computed styles and window width need a real
 * browser.
 */
import { Accordion, AccordionContent, AccordionItem, AccordionTrigger } from '@quendal/design-system/accordion'
import { AdaptiveOverlay } from '@quendal/design-system/adaptive-overlay'
import { Avatar, AvatarFallback, AvatarImage } from '@quendal/design-system/avatar'
import { ErrorActionsProvider } from '@quendal/design-system/errors'
import { resizePage } from '@quendal/testing/page-size'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Alert, AlertTitle } from './alert'

// The second alert's variant, `constructor`, is a name that plain objects inherit. It must neither
// break the look-up of classes nor bring out the error actions.
test('only a destructive alert offers what the page does about errors', async () => {
  await render(
    <ErrorActionsProvider render={({ origin, code }) => <button type="button">{`Report ${origin} ${code}`}</button>}>
      <Alert variant="destructive" errorFacts={{ code: 7 }}>
        <AlertTitle>Not saved</AlertTitle>
      </Alert>
      <Alert variant="constructor">Plain</Alert>
    </ErrorActionsProvider>,
  )
  // Text of neighbouring elements is joined without a space, hence `Not savedReport`. The origin
  // comes from the alert itself and the 7 from `errorFacts`.
  expect(
    page
      .getByRole('alert')
      .elements()
      .map((alert) => alert.textContent),
  ).toEqual(['Not savedReport design-system/Alert 7', 'Plain'])
})

/**
 * A data address needs no server, and the encoding keeps the quotes and angle brackets of the
 * markup from breaking it.
 */
const DOT = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')}`

// The second source holds no picture data, so it cannot load and the letters have to stay. The
// `%#` puts the row's index in the test name, not the long address.
test.for([
  [DOT, 'img'],
  ['data:image/png,none', 'AB'],
])('a picture that loads takes the place of the letters (%#)', async ([src, shown]) => {
  await render(
    <Avatar size="row">
      <AvatarImage src={src} alt="Ada" />
      <AvatarFallback>AB</AvatarFallback>
    </Avatar>,
  )
  const avatar = document.querySelector('[data-slot=avatar]')
  // Loading takes time, so the avatar is read repeatedly. An `img` inside gives its tag name;
  // without one the avatar's text is compared, which is `AB`.
  await expect.poll(() => avatar?.querySelector('img')?.localName ?? avatar?.textContent).toBe(shown)
})

test('an accordion gives its size to its parts, and a single item has no line below', async () => {
  await render(
    <Accordion type="single" size="sm" collapsible>
      <AccordionItem value="one">
        <AccordionTrigger>More</AccordionTrigger>
        <AccordionContent>Details</AccordionContent>
      </AccordionItem>
    </Accordion>,
  )
  await page.getByRole('button', { name: 'More' }).click()
  await expect.element(page.getByText('Details')).toBeVisible()
  const item = document.querySelector('[data-slot=accordion-item]') as Element
  const text = page.getByText('Details').element()
  // The item is the only one and so also the last, which is why its border is 0px. The 8px of
  // padding belongs to the content and follows from the `sm` that is set on the accordion alone.
  expect([getComputedStyle(item).borderBottomWidth, getComputedStyle(text).paddingBottom]).toEqual(['0px', '8px'])
})

// Both forms are drawn and write out the `open` they receive, so the joined text shows that
// exactly one of them is true before and after the resize.
test('an adaptive overlay changes its form with the window, and is open once', async () => {
  await render(
    <AdaptiveOverlay
      open
      onOpenChange={() => undefined}
      desktop={({ open }) => `desktop ${open}, `}
      phone={({ open }) => `phone ${open}`}
    />,
  )
  await expect.element(page.getByText('desktop true, phone false')).toBeVisible()
  await resizePage(767)
  await expect.element(page.getByText('desktop false, phone true')).toBeVisible()
})
