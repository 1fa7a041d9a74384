import { useAddressParams } from '@quendal/data-table/model/address/use-address-params'
import { pageParams, writeAddressParams } from '@quendal/data-table/rules/address/page-address'
import { emptyQuestion } from '@quendal/data-table/rules/drill/change-question'
import type { DrillDimension, DrillQuestion } from '@quendal/data-table/rules/drill/question'
import {
  addressHasQuestion,
  questionToAddress,
  readQuestionFromAddress,
} from '@quendal/data-table/rules/drill/question-address'
import { useCallback } from 'react'
import { useSameValue } from './use-same-value'

interface DrillAddressOptions {
  /** Holds while the address has no question. */
  readonly fallback: DrillQuestion
  readonly prefix?: string
  readonly dimensions?: readonly DrillDimension[]
}

/** The question that the page's address asks. Each change is a step of the history. */
export function useDrillAddress({ fallback, prefix = 'drill', dimensions }: DrillAddressOptions) {
  const params = useAddressParams()
  const question = useSameValue(readQuestionFromAddress(params, fallback, prefix, dimensions))
  const setQuestion = useCallback(
    (next: DrillQuestion) =>
      // The order of the filters in the address is the trail.
      writeAddressParams(questionToAddress(next, pageParams(), prefix), 'push', { inOrder: true }),
    [prefix],
  )
  const clearAddress = useCallback(
    () => writeAddressParams(questionToAddress(emptyQuestion([]), pageParams(), prefix), 'replace'),
    [prefix],
  )
  return { question, fromAddress: addressHasQuestion(params, prefix), setQuestion, clearAddress }
}
