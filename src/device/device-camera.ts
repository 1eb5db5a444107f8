import { Injectable } from '@angular/core';
import { isNative } from './platform';

/** The device's own camera application. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneCamera() : new BrowserCamera()),
})
export abstract class DeviceCamera {
  /** The picture, or the address of its JPEG on the device. Fails when the user cancels. */
  abstract takePicture(): Promise<File | string>;
}

/** On a phone, the browser opens the camera for this file input; on a computer, a file dialog. */
class BrowserCamera implements DeviceCamera {
  takePicture() {
    return new Promise<File>((resolve, reject) => {
      const chooser = document.createElement('input');
      chooser.type = 'file';
      chooser.accept = 'image/jpeg';
      chooser.setAttribute('capture', 'environment');
      chooser.onchange = chooser.oncancel = () => {
        const picture = chooser.files?.[0];
        if (picture) resolve(picture);
        else reject(new Error('No picture was taken'));
      };
      chooser.click();
    });
  }
}

class PhoneCamera implements DeviceCamera {
  async takePicture() {
    const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
    const { webPath } = await Camera.getPhoto({
      quality: 50,
      resultType: CameraResultType.Uri,
      source: CameraSource.Camera,
      saveToGallery: false,
      correctOrientation: true,
    });
    if (!webPath) throw new Error('The camera gave no picture');
    return webPath;
  }
}
