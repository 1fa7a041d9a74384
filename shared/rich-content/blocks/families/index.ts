export {
  type BlockFamily,
  blockFamily,
  blockFamilyRegistry,
  familyFrameClassName,
  familyMinHeight,
  mayHaveBlockFamily,
} from './block-families'
export { lazyFamilyComponent } from './lazy-family-component'
export { UnregisteredFamilyBlock } from './unregistered-family-block'
