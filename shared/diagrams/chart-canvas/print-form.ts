import type { PrepareBlock } from '@quendal/print/markdown/print-form'

/** A chart on paper. Small by itself: the drawing loads when there is a chart to print. */
export const chartPrintForm: PrepareBlock = async ({ type, body }) =>
  type === 'chart' ? (await import('./picture')).chartPicture(body) : undefined
