import { FIRST_SCREEN_METHODS } from '../contract/first-screen'

bridgeWorld.expose('companyApp', FIRST_SCREEN_METHODS)
