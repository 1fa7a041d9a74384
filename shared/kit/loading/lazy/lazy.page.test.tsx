/*
 * Draws lazy parts in a browser page and checks what is seen while they load, fail and recover.
 * Loaders are scripted to fail in a given order, and a boundary turns an error into a button that
 * mounts its children again. The sources of announced failures are collected, so that a test can
 * call `retryNow` on them instead of waiting out the backoff. Each test starts with the page not
 * booted and leaves an empty queue.
 */
import { Component, type ComponentType, type ReactNode, Suspense } from 'react'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { heardConsole } from '../../testing/console'
import { APP_BOOTED_FLAG, markAppBooted } from '../chunk-loading'
import { resetRetries, retryNow } from '../chunk-loading/retry-queue'
import { clientLazy, lazyWithRecovery } from '.'

type Named = { name: string }

/**
 * This message names no file, so each part that fails with it gets a numbered source of its own.
 */
const missing = () => new TypeError('Importing a module script failed.')
const Greeting = ({ name }: Named) => <p>Hello {name}</p>

/** Fails with each of these in turn, and then loads. */
const loaderAfter = (...failures: Error[]) =>
  vi.fn(async () => {
    // Takes from a list that belongs to this loader, so each call uses up one failure; with the
    // list empty the part loads.
    const failure = failures.shift()
    if (failure) throw failure
    return { default: Greeting }
  })

/**
 * Brings the `Suspense` that `lazyWithRecovery` needs. Clearing the error on a click mounts new
 * instances, which ask the part for its component again.
 */
class Boundary extends Component<{ children: ReactNode }, { error?: Error }> {
  override state: { error?: Error } = {}
  static getDerivedStateFromError = (error: Error) => ({ error })
  override render() {
    if (!this.state.error) return <Suspense>{this.props.children}</Suspense>
    return (
      <button type="button" onClick={() => this.setState({ error: undefined })}>
        {this.state.error.message}
      </button>
    )
  }
}

const draw = (Part: ComponentType<Named>, name = 'Mara') =>
  render(
    <Boundary>
      <Part name={name} />
    </Boundary>,
  )

let sources: string[]
window.addEventListener('orvek:chunk-load-error', (event) => sources.push((event as CustomEvent).detail.source))

beforeEach(() => {
  sources = []
  heardConsole()
  // The boot flag is a global that would otherwise carry over from an earlier test.
  Reflect.deleteProperty(globalThis, APP_BOOTED_FLAG)
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return resetRetries
})

describe.for([
  ['lazyWithRecovery', lazyWithRecovery<Named>],
  ['clientLazy', clientLazy<Named>],
] as const)('%s', ([, lazily]) => {
  test('before the page has booted a missing part reaches the error boundary, whose retry loads afresh', async () => {
    const loader = loaderAfter(missing())
    await draw(lazily(loader))
    await expect.element(page.getByRole('button')).toHaveTextContent(missing().message)
    // Still one call after the error was drawn: a fresh attempt is put in place then, but it loads
    // only when something draws it.
    expect(loader).toHaveBeenCalledTimes(1)
    await page.getByRole('button').click()
    await expect.element(page.getByText('Hello Mara')).toBeVisible()
  })

  test('a part that threw while it ran is not asked for again', async () => {
    markAppBooted()
    // A second call would load the greeting, so the 'Bug' button that returns after the click
    // shows that the rejected load was kept.
    const loader = loaderAfter(new Error('Bug'))
    await draw(lazily(loader))
    await page.getByRole('button', { name: 'Bug' }).click()
    await expect.element(page.getByRole('button', { name: 'Bug' })).toBeVisible()
    expect(loader).toHaveBeenCalledTimes(1)
  })

  test('afterwards each missing part keeps its place and is retried alone, whatever becomes of another', async () => {
    markAppBooted()
    // The queue hands the thrown 'Bug' to `reportError`, which would otherwise raise an uncaught
    // error on the window.
    vi.spyOn(window, 'reportError').mockImplementation(() => {})
    // Its retry throws, so this part stays empty and 'Nobody' must not appear in the page's text.
    await draw(lazily(loaderAfter(missing(), new Error('Bug'))), 'Nobody')
    await draw(lazily(loaderAfter(missing())))
    await expect.poll(() => new Set(sources).size).toBe(2)

    await expect
      .poll(() => {
        // An idle time of 0 lifts the rest between tries; a source whose retry is still running
        // ignores the call.
        for (const source of sources) retryNow(source, 0)
        return document.body.textContent.trim()
      })
      .toBe('Hello Mara')
  })
})

test.for([
  ['lazyWithRecovery', lazyWithRecovery<Named>],
  ['clientLazy', clientLazy<Named>],
] as const)('%s shows the face for a missing part until a retry succeeds', async ([, lazily]) => {
  markAppBooted()
  // Fails on the first load and on the first retry, so the face has to last through a failed retry
  // before the third call succeeds.
  await draw(lazily(loaderAfter(missing(), missing()), { missing: ({ name }) => <p>Plain {name}</p> }))
  await expect.element(page.getByText('Plain Mara')).toBeVisible()
  await expect
    .poll(() => {
      for (const source of sources) retryNow(source, 0)
      return document.body.textContent.trim()
    })
    .toBe('Hello Mara')
})

test('clientLazy draws its placeholder meanwhile, and a preloaded part at once', async () => {
  const arrival = Promise.withResolvers<ComponentType<Named>>()
  // The loader gives the bare component here rather than a module with a `default`; `clientLazy`
  // takes both.
  const Part = clientLazy(() => arrival.promise, { placeholder: ({ name }) => <p>Soon {name}</p> })
  await draw(Part)
  await expect.element(page.getByText('Soon Mara')).toBeVisible()
  arrival.resolve(Greeting)
  // Joins the load that the draw began, so it resolves only after the part counts as loaded.
  await Part.preload()
  // The text is read without polling, since a part already loaded is drawn directly, with no
  // boundary around it.
  expect([Part.isLoaded(), (await draw(Part, 'Ida')).container.textContent]).toEqual([true, 'Hello Ida'])
})

test('a part that comes in the middle of a press leaves its placeholder to the click', async () => {
  const arrival = Promise.withResolvers<ComponentType<Named>>()
  const pressed = vi.fn()
  const Part = clientLazy(() => arrival.promise, {
    // The part arrives between press and release. A click needs both on the same element, so
    // swapping the button out too soon would lose it.
    placeholder: () => (
      <button type="button" onMouseDown={() => arrival.resolve(Greeting)} onClick={pressed}>
        {'Soon'}
      </button>
    ),
  })
  await draw(Part)
  // Held down for as long as React would need to draw the part.
  await page.getByRole('button').click({ duration: 500 })
  expect(pressed).toHaveBeenCalledOnce()
  await expect.element(page.getByText('Hello Mara')).toBeVisible()
})

test('a failed preload is forgotten', async () => {
  // A missing chunk clears the shared promise, so the second `preload` calls the loader again,
  // which by then has no failure left.
  const Part = clientLazy(loaderAfter(missing()))
  await expect(Part.preload()).rejects.toThrow(missing().message)
  await Part.preload()
  expect(Part.isLoaded()).toBe(true)
})
