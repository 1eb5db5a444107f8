export default {
  appId: 'example.tarvelo.app',
  appName: 'Tarvelo',
  webDir: process.env['PHONE_BUILD'] ?? 'dist/app-oracle',
  plugins: {
    // It must also go by itself: the client hides it only once a server is known.
    SplashScreen: { launchAutoHide: true, launchShowDuration: 2000, backgroundColor: '#0b5f66' },
    // Dark signs on a pale ground. On Android, MainActivity keeps the page clear of them.
    SystemBars: { style: 'LIGHT', insetsHandling: 'disable' },
  },
};
