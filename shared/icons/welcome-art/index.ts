export { WelcomeArt, type WelcomeArtProps } from './welcome-art'
export { ORVEK_ICON_ADDRESS, welcomeArtWithTiles } from './with-tiles'
