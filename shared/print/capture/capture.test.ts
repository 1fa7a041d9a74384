import { expect, test } from 'vitest'
import { loadCaptureEngine } from '.'

test('without a window nothing is drawn', async () => {
  await expect(loadCaptureEngine()).rejects.toThrow('loads only in the browser')
})
