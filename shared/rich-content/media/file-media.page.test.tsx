/*
 * Renders `FileMedia` in a browser page and checks what a reader meets there: failure panels, the
 * download button, presses by key, the facts told to the playback session, and empty output.
 * `draw` sets the host ports and the media client around the component, so a test names just the
 * method or port it is about. The `files` counter is shared and gives each default reference its
 * own id.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FileMedia, type FileMediaProps } from './file-media'
import { type MediaClient, MediaProvider } from './media-client'
import { type MediaHostPorts, MediaHostPortsContext } from './media-host-ports'

const DOT =
  'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><rect width="20" height="20"/></svg>'
/**
 * Resolves at once to an inline picture, so a plain draw needs no network. Bytes are refused and
 * recovery is declined unless a test brings its own method.
 */
const CLIENT: MediaClient = {
  resolve: () => ({ src: DOT }),
  classifyError: (error) => String(error),
  getBlob: () => Promise.reject(new Error('no bytes')),
  recoverLoadError: async () => 'declined',
}
let files = 0

function draw(props: Partial<FileMediaProps>, client: Partial<MediaClient> = {}, ports: MediaHostPorts = {}) {
  // Each failure of a file is told once in a page.
  const mediaRef = { file_id: `3f2504e0-4f89-11d3-9a0c-${String(++files).padStart(12, '0')}` }
  return render(
    <main>
      <MediaHostPortsContext value={{ diagnostics: { capture() {} }, ...ports }}>
        <MediaProvider client={{ ...CLIENT, ...client }}>
          <FileMedia mediaRef={mediaRef} size="xl" {...props} />
        </MediaProvider>
      </MediaHostPortsContext>
    </main>,
  )
}

/**
 * Throws the bare word, which `classifyError` above hands back unchanged, so a test picks the
 * failure reason by its name.
 */
const refusedFor = (reason: string): Partial<MediaClient> => ({
  resolve() {
    throw reason
  },
})

// The columns are reason, type, visible headline, accessible name and expected number of reports.
// `access_denied` expects one although the panel sends none for a named reason, so that one isn't
// the panel's own.
test.for([
  ['deleted', 'img', 'Image archived', 'Image archived', 0],
  ['not_found', 'video', 'Video not found', 'Video not found', 0],
  ['access_denied', 'audio', 'Audio not shared with you', 'Audio not shared with you', 1],
  ['unknown', 'img', 'Image failed to load', 'Failed to load img', 1],
] as const)('%s: a panel that says so', async ([reason, type, headline, name, reports]) => {
  const capture = vi.fn()
  const page = await draw({ as: type }, refusedFor(reason), { diagnostics: { capture } })
  const panel = page.getByRole('group', { name })
  await expect.element(panel).toBeVisible()
  expect(panel.element().textContent).toContain(headline)
  expect(panel.element().textContent).toContain('file:3f2504e0')
  // Reports may be sent from effects, after the panel is drawn, so the count is polled.
  await expect.poll(() => capture.mock.calls.length).toBe(reports)
  expect(await accessibilityProblems(page.container)).toEqual([])
})

test('a file that only opens elsewhere can be saved, and the press goes no further', async () => {
  const download = vi.fn(async () => {})
  const onClick = vi.fn()
  const page = await draw({ onClick }, refusedFor('not_previewable'), { actions: { download } })
  await page.getByRole('button', { name: 'Download' }).click()
  expect(download).toHaveBeenCalledTimes(1)
  expect(onClick).not.toHaveBeenCalled()
})

test('the session of players is told of each one, with its element', async () => {
  const usePlaybackSession = vi.fn()
  // A hook that returns a ref callback, hence the two arrows.
  const useMediaElementSink = () => () => {}
  const page = await draw(
    { as: 'audio', alt: 'Song' },
    {},
    { playbackSession: { useMediaElementSink, usePlaybackSession } },
  )
  const element = () => page.container.querySelector('audio')
  await expect.poll(element).not.toBeNull()
  const facts = { isPlaying: false, source: 'file-media', label: 'Song', element: element() }
  // The player's first render passes `element: null`, because the element reaches its state
  // through the ref. Polling the last call waits for the render after that.
  await expect.poll(() => usePlaybackSession.mock.lastCall?.[0]).toMatchObject(facts)
})

test('a picture is pressed by key without scrolling the page', async () => {
  const onClick = vi.fn()
  const page = await draw({ onClick, alt: 'Plan' })
  const picture = page.getByRole('button', { name: 'Plan' })
  await expect.element(picture).toBeVisible()
  ;(picture.element() as HTMLElement).focus()
  await userEvent.keyboard(' ')
  expect(onClick).toHaveBeenCalledTimes(1)
  expect(picture.element().getAttribute('referrerpolicy')).toBe('no-referrer')
})

test('what its type says decides between picture and player, and failures can stay quiet', async () => {
  const video = await draw({ mediaRef: { file_id: 'v', mime_type: 'video/mp4' } })
  expect(video.container.querySelector('video')).not.toBeNull()
  // `as` wins over `mime_type`, so a `video/mp4` file still becomes an audio player.
  const audio = await draw({ mediaRef: { file_id: 'a', mime_type: 'video/mp4' }, as: 'audio' })
  expect(audio.container.querySelector('audio')).not.toBeNull()
  const quiet = await draw({ errorFallback: null }, refusedFor('deleted'))
  expect(quiet.container.querySelector('main')?.innerHTML).toBe('')
  const none = await draw({ mediaRef: null, fallback: null })
  expect(none.container.querySelector('main')?.innerHTML).toBe('')
})
