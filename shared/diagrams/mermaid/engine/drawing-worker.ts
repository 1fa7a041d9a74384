import type { NumberedAnswer, NumberedRequest } from '@quendal/kit/worker-queue'
import type { EngineAnswer, EngineRequest } from './requests'

// This file imports no code, except lazily. Whatever it shared with the library's parts would be built into it, and they
// would import it from here. WebKit then runs the file a second time, and each request is answered twice.
self.addEventListener('message', ({ data: { id, request } }: MessageEvent<NumberedRequest<EngineRequest>>) => {
  const tell = (answer: EngineAnswer) => self.postMessage({ id, answer } satisfies NumberedAnswer<EngineAnswer>)
  import('./answers').then(
    ({ answer }) => answer(request, tell),
    (failure: Error) => tell({ at: 'failed', message: failure.message }),
  )
})
