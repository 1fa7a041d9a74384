import type { NumberedAnswer, NumberedRequest } from '@quendal/kit/worker-queue'
import type { HighlightAnswer, HighlightRequest } from './requests'

// This file imports no code, except lazily: WebKit would run a worker's first file once more for parts that import it.
self.addEventListener('message', ({ data: { id, request } }: MessageEvent<NumberedRequest<HighlightRequest>>) => {
  const tell = (answer: HighlightAnswer) => self.postMessage({ id, answer } satisfies NumberedAnswer<HighlightAnswer>)
  import('./answers').then(
    ({ answer }) => answer(request, tell),
    (failure: Error) => tell({ at: 'failed', message: failure.message }),
  )
})
