import './look/theme.css'
import { start } from './app/start'

void start(document.querySelector('#app')!)
