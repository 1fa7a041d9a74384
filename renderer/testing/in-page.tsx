import type { FirstScreenBridge, FirstScreenState } from '@quendal/bridges/contract'
import { type Script, scriptedFirstScreen } from '@quendal/bridges/testing'
import { mergeClasses } from '@quendal/design-system/class-merger'
import { setClassMerger } from '@quendal/design-system/cn'
import { type ReactNode, StrictMode } from 'react'
import { expect } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FirstScreen } from '../first-screen/first-screen'
import { createFirstScreenStore } from '../first-screen/store'

setClassMerger(mergeClasses)

export const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
export const field = (label: string) => page.getByLabelText(label, { exact: true })
export const heading = (name: string) => page.getByRole('heading', { name, exact: true })

/** The words of the alerts that show. */
export const alerts = () =>
  page
    .getByRole('alert')
    .elements()
    .map((alert) => alert.textContent)

/** Draws as high as the first screen's window, mounting everything twice as a check of its effects. */
export function show(content: ReactNode) {
  return render(content, {
    wrapper: ({ children }) => (
      <StrictMode>
        <div style={{ height: 620 }}>{children}</div>
      </StrictMode>
    ),
  })
}

export async function showFirstScreen(first: FirstScreenState, script: Script<FirstScreenBridge> = {}) {
  const scripted = scriptedFirstScreen({ state: () => first, ...script })
  const store = createFirstScreenStore(scripted.bridge)
  await store.read()
  const { container } = await show(<FirstScreen store={store} />)

  /** Changes the state, and tells the page as the desktop process does. */
  async function change(state: FirstScreenState): Promise<void> {
    scripted.script.state = () => state
    scripted.send('onChanged')
    await expect.poll(store.state).toEqual(state)
  }
  const presses = () => scripted.asks.filter(([method]) => method !== 'state')
  return { ...scripted, container, change, presses }
}

/** Every element that is added, removed or changed from now on. */
export function watchChanges(root: Node): () => Node[] {
  const changed: Node[] = []
  const note = (records: MutationRecord[]) => changed.push(...records.map(({ target }) => target))
  const observer = new MutationObserver(note)
  observer.observe(root, { subtree: true, childList: true, attributes: true, characterData: true })
  return () => {
    note(observer.takeRecords())
    return changed
  }
}

/** Waits until all that has come is drawn. Use it to show that something does not happen. */
export async function nextFrames(): Promise<void> {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
}
