import '@/look/theme.css'
import { createApp } from 'vue'
import { openVault } from '@/services/storage/vault'
import Playground from './Playground.vue'

/** Shows controls of the app on pages of their own, for development. It is not delivered. */
await openVault()
createApp(Playground).mount('#app')
