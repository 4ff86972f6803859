import './look/theme.css'
import { start } from '@/shell/start'

// An iPhone shows what is pressed only where touches are listened to.
document.body.addEventListener('touchstart', () => {}, { passive: true })
void start(document.querySelector('#app')!)
