import { bootBuiltPage } from './boot'

bootBuiltPage()
