import { BlockLoadingFrame } from '../../blocks/failures'

const HEIGHT_PX = 96

/** While the view of a value without a view of its own loads. */
export const StructuredLoadingFrame = () => <BlockLoadingFrame family="generic_structured" minHeight={HEIGHT_PX} />
