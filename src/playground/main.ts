import '@/look/theme.css'
import { createApp } from 'vue'
import { openVault } from '@/services/storage/vault'
import Playground from './Playground.vue'

/** Pieces of the app at work on their own. Not delivered. */
await openVault()
createApp(Playground).mount('#app')
