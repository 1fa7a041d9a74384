import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** Provided by whoever shows a message that is still arriving. */
export const StreamingContext = sharedContext('@quendal/rich-content/streaming', false)

/** Provided by whoever shows a message that stopped at its length limit. */
export const StreamCutOffContext = sharedContext('@quendal/rich-content/stream-cut-off', false)

export const useIsStreaming = (): boolean => use(StreamingContext)

export const useStreamCutOff = (): boolean => use(StreamCutOffContext)
