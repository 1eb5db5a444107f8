export default {
  appId: 'example.tarvelo.app',
  appName: 'Tarvelo',
  webDir: process.env['PHONE_BUILD'] ?? 'dist/app-oracle',
  plugins: {
    // The client doesn't hide the splash screen until a server is known. So the splash screen must
    // also hide by itself, or a new user could never enter their server's address.
    SplashScreen: { launchAutoHide: true, launchShowDuration: 2000, backgroundColor: '#0b5f66' },
    // Dark icons on light system bars. On Android, `MainActivity` keeps the page clear of the bars.
    SystemBars: { style: 'LIGHT', insetsHandling: 'disable' },
  },
};
