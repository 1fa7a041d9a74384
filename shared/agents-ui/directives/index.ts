// Structured values that an agent writes into its answer: things that it names, and changes that it proposes.
export type { ApplyRequest, ApplyStateAnswer, ConfirmAnswer, DirectiveHost } from './host'
export { KindDirectiveView, type KindDirectiveViewProps } from './kind-directive-view'
export {
  type DirectiveReceiptProps,
  directiveOperation,
  directiveReceiptPropsOf,
  isActionDirective,
  showsRecordCard,
} from './receipt-props'
export { bumpRecordRevision, useRecordRevision } from './record-revisions'
export { type DirectiveRenderer, registerDirectiveRenderer } from './renderers'
