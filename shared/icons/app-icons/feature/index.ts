// Stored page code imports this module by its name and sees exactly these twelve values.
export { ADMIN_DRAWINGS, ADMIN_TILE_COLOR, adminDrawing } from '../admin-drawings'
export { featureLabel, isAdminIconKey } from './areas'
export { FeatureIcon, type FeatureIconProps } from './feature-icon'
export { FeatureLine, type FeatureLineProps } from './feature-line'
export { FeatureTile, type FeatureTileProps } from './feature-tile'
export { featureTileHtml } from './resolve-tile'
export { FEATURE_ICON_SIZES, featureIconPx, lineIconSize } from './sizes'
