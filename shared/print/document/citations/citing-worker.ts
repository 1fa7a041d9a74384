import type { NumberedAnswer, NumberedRequest } from '@quendal/kit/worker-queue'
import type { CitingAnswer, CitingRequest } from './cite-in-worker'

// This file imports no code, except lazily: WebKit would run a worker's first file once more for parts that import it.
self.addEventListener('message', ({ data: { id, request } }: MessageEvent<NumberedRequest<CitingRequest>>) => {
  const tell = (answer: CitingAnswer) => self.postMessage({ id, answer } satisfies NumberedAnswer<CitingAnswer>)
  import('./citing-answers').then(
    ({ answer }) => answer(request, tell),
    (failure: Error) => tell({ at: 'failed', message: failure.message }),
  )
})
