import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'example.tarvelo.app',
  appName: 'Tarvelo',
  webDir: process.env['PHONE_BUILD'] ?? 'dist/app-oracle',
  android: { adjustMarginsForEdgeToEdge: 'auto' },
  plugins: {
    // It must also go by itself: the client hides it only once a server is known.
    SplashScreen: { launchAutoHide: true, launchShowDuration: 2000, backgroundColor: '#0b5f66' },
  },
};

export default config;
