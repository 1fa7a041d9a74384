export type {
  CodeError,
  CodeGraph,
  CompiledModule,
  ImportBinding,
  MediaRewrite,
  NameUse,
  StoredFiles,
  TransformAnswer,
  TransformOptions,
} from './code-graph'
export { startTransformWorker, transformedNow, transformOffThread } from './off-thread'
export { stringHash53 } from './string-hash-53'
