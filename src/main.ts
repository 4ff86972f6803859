import './look/theme.css'
import { start } from '@/shell/start'

void start(document.querySelector('#app')!)
