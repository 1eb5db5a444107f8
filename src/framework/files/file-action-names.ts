import { ownTexts } from '@core/config/own-texts';

/**
 * The file components' own texts, which no view contains. Most are for icon buttons. `spoken` has
 * the names for screen readers, some of which differ from the tooltips. Call it in an injection
 * context.
 */
export const injectFileActionNames = () =>
  ownTexts({
    pt: {
      attachments: 'Anexos',
      choose: 'Escolher um ficheiro',
      photograph: 'Tirar uma fotografia',
      download: 'Descarregar',
      remove: 'Remover',
      crop: 'Recortar',
      close: 'Fechar',
      changeImage: 'Alterar a imagem',
      zoom: 'Ampliação',
      cropArea: 'Área a recortar. Use as setas para a mover e Shift + setas para a redimensionar.',
      switchCamera: 'Mudar de câmara',
      discard: 'Descartar a fotografia',
      photo: 'A fotografia tirada',
      noCamera: 'Não foi possível usar a câmara. Verifique se está ligada e livre.',
      unreadable: (name: string) => `Não foi possível ler ${name}. Escolha o ficheiro de novo.`,
      unreadableImage: 'Não foi possível abrir esta imagem. Escolha outra.',
      spoken: {
        choose: 'Escolher um ficheiro',
        photograph: 'Tirar uma fotografia',
        film: 'Tirar uma fotografia',
        shoot: 'Tirar uma fotografia',
        switchCamera: 'Mudar de câmara',
        remove: 'Remover ficheiro',
        removed: 'Ficheiro removido',
        crop: 'Recortar ficheiro',
        dismiss: 'Fechar o aviso',
      },
    },
    en: {
      attachments: 'Attachments',
      choose: 'Choose a file',
      photograph: 'Take a photo',
      download: 'Download',
      remove: 'Remove',
      crop: 'Crop',
      close: 'Close',
      changeImage: 'Change the image',
      zoom: 'Zoom',
      cropArea: 'Area to crop. Use the arrow keys to move it and Shift + arrow keys to resize it.',
      switchCamera: 'Switch camera',
      discard: 'Discard the photo',
      photo: 'The photo you took',
      noCamera: "The camera couldn't be used. Check that it is connected and free.",
      unreadable: (name) => `${name} could not be read. Choose the file again.`,
      unreadableImage: 'This image could not be opened. Choose another one.',
      spoken: {
        choose: 'Upload',
        photograph: 'Camera',
        film: 'Video Camera',
        shoot: 'Camera Shot',
        switchCamera: 'Switch Camera',
        remove: 'Remove File',
        removed: 'File removed',
        crop: 'Crop File',
        dismiss: 'Remove Error',
      },
    },
  });
