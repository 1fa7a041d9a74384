import { expect, test, vi } from 'vitest'
import { sendBackendRequest, type UploadProgress } from '.'

// The server that serves this page has nothing to upload to, but it takes the body and answers.
const upload = {
  url: new URL('/no-such-upload', location.href).href,
  method: 'POST',
  body: new Blob(['x'.repeat(2000)]),
}

test('an upload tells its progress, and its response is returned like any other', async () => {
  const progress: UploadProgress[] = []
  const fetchImpl = vi.fn()
  const { response } = await sendBackendRequest({
    ...upload,
    fetchImpl,
    onUploadProgress: (step) => progress.push(step),
  })
  expect({ status: response.status, hasDate: response.headers.has('date') }).toEqual({ status: 404, hasDate: true })
  expect(progress.at(-1)).toEqual({ loaded: 2000, total: 2000 })
  expect(fetchImpl).not.toHaveBeenCalled()
})

test('an upload that reaches nobody fails as a network error', async () => {
  const sending = sendBackendRequest({ ...upload, url: 'http://127.0.0.1:0/', onUploadProgress: () => {} })
  await expect(sending).rejects.toMatchObject({ retryable: true })
})
