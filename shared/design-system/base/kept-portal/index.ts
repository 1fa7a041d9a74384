export { KeptPortal, type KeptPortalProps } from './kept-portal'
