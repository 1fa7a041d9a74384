export { createFaceDrawer, type FaceDrawer, FaceDrawingEnded, type MarkupAt } from './face-drawer'
export { FaceFiles, faceSignature } from './face-files'
export { type PictureKind, pictureKind } from './picture-kind'
export { TILE_SHARE } from './square'
