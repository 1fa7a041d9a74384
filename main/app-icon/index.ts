export { AppFaces, type AppFacesHost, type FacedApp, type ReadPicture } from './app-faces'
export { type FaceSubject, faceAddress, faceSvg } from './face-svg'
