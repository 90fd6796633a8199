import AVFoundation
import Capacitor
import ImageIO
import PhotosUI
import UniformTypeIdentifiers

/// The album of iPhones, for src/platform/file_picker.ts. Paths of files are relative to the app's cache folder.
@objc(AlbumPlugin)
public class AlbumPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "AlbumPlugin"
    public let jsName = "Album"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "choose", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "save", returnType: CAPPluginReturnPromise)
    ]
    /// The call that waits for the resident's choice.
    private var call: CAPPluginCall?
    /// Chosen files that the page hasn't saved yet, by the ids that it got.
    private var items: [String: NSItemProvider] = [:]

    @objc func choose(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            // iOS shows only one page over the app, which may be this album already.
            guard let app = self.bridge?.viewController, app.presentedViewController == nil else {
                return call.resolve(["ids": []])
            }
            // An earlier call would wait for ever if iOS never showed its album.
            self.call?.resolve(["ids": []])
            self.call = call
            var settings = PHPickerConfiguration()
            settings.filter = call.getBool("hasFilms", false) ? .any(of: [.images, .videos]) : .images
            settings.selectionLimit = max(1, call.getInt("limit", 1))
            settings.selection = .ordered
            // Converts films to H.264 without HDR, which has the right colours on all phones.
            settings.preferredAssetRepresentationMode = .compatible
            let picker = PHPickerViewController(configuration: settings)
            picker.delegate = self
            // As a sheet, it could be swiped away without a word to the delegate.
            picker.modalPresentationStyle = .fullScreen
            app.present(picker, animated: true)
        }
    }

    @objc func save(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            guard let item = self.items.removeValue(forKey: call.getString("id", "")) else {
                return call.reject("not chosen")
            }
            // Films also have a picture, and GIFs may have one that stands still.
            let types: [UTType] = call.getBool("hasFilms", false) ? [.movie, .gif, .image] : [.gif, .image]
            let type = types.first { item.hasItemConformingToTypeIdentifier($0.identifier) } ?? .image
            item.loadFileRepresentation(forTypeIdentifier: type.identifier) { file, error in
                // iOS deletes the file when this closure returns.
                guard let file, let copy = try? self.copy(file, call) else {
                    return call.reject("the file can't be loaded", nil, error)
                }
                call.resolve(copy)
            }
        }
    }

    private func copy(_ file: URL, _ call: CAPPluginCall) throws -> [String: Any] {
        let caches = FileManager.default.urls(for: .cachesDirectory, in: .userDomainMask)[0]
        // The app deletes this folder at each start, in case it was ended before it had read the copy.
        let folder = caches.appendingPathComponent("internet")
        try FileManager.default.createDirectory(at: folder, withIntermediateDirectories: true)
        let name = folder.appendingPathComponent(UUID().uuidString)
        var copy = name.appendingPathExtension("jpg")
        if !shrink(file, to: copy, call) {
            copy = name.appendingPathExtension("mov")
            if !shrinkFilm(file, to: copy, call) {
                copy = name.appendingPathExtension(file.pathExtension)
                try FileManager.default.copyItem(at: file, to: copy)
            }
        }
        return ["path": "internet/\(copy.lastPathComponent)", "size": size(copy)]
    }

    private func size(_ file: URL) -> Int {
        let facts = try? FileManager.default.attributesOfItem(atPath: file.path)
        return facts?[.size] as? Int ?? 0
    }

    /// Films become twice as large when iOS converts them to H.264. Writes one that is too large then with fewer pixels.
    /// Returns false for other files, and for films that would stay too large.
    private func shrinkFilm(_ file: URL, to copy: URL, _ call: CAPPluginCall) -> Bool {
        let largest = call.getInt("largestVideo", 0)
        guard size(file) > largest, size(file) < 3 * largest else { return false }
        for preset in [AVAssetExportPreset1280x720, AVAssetExportPreset960x540] {
            guard let export = AVAssetExportSession(asset: AVURLAsset(url: file), presetName: preset) else { continue }
            export.outputURL = copy
            export.outputFileType = .mov
            let end = DispatchSemaphore(value: 0)
            export.exportAsynchronously { end.signal() }
            end.wait()
            if export.status == .completed, size(copy) <= largest { return true }
            try? FileManager.default.removeItem(at: copy)
        }
        return false
    }

    /// Writes a large picture as a smaller JPEG, upright. Returns false for other files.
    private func shrink(_ file: URL, to copy: URL, _ call: CAPPluginCall) -> Bool {
        let side = call.getInt("side", 0)
        let options: [CFString: Any] = [
            kCGImageSourceCreateThumbnailFromImageAlways: true,
            kCGImageSourceCreateThumbnailWithTransform: true,
            kCGImageSourceThumbnailMaxPixelSize: side
        ]
        guard let source = CGImageSourceCreateWithURL(file as CFURL, nil),
              let facts = CGImageSourceCopyPropertiesAtIndex(source, 0, nil) as? [CFString: Any],
              let width = facts[kCGImagePropertyPixelWidth] as? Int,
              let height = facts[kCGImagePropertyPixelHeight] as? Int,
              max(width, height) > side,
              let small = CGImageSourceCreateThumbnailAtIndex(source, 0, options as CFDictionary),
              let jpeg = CGImageDestinationCreateWithURL(copy as CFURL, UTType.jpeg.identifier as CFString, 1, nil)
        else { return false }
        let quality = call.getDouble("quality", 0) / 100
        CGImageDestinationAddImage(jpeg, small, [kCGImageDestinationLossyCompressionQuality: quality] as CFDictionary)
        return CGImageDestinationFinalize(jpeg)
    }
}

extension AlbumPlugin: PHPickerViewControllerDelegate {
    public func picker(_ picker: PHPickerViewController, didFinishPicking results: [PHPickerResult]) {
        picker.dismiss(animated: true)
        // A double tap can end the choice twice.
        guard let call else { return }
        self.call = nil
        let ids = results.map { result in
            let id = UUID().uuidString
            items[id] = result.itemProvider
            return id
        }
        call.resolve(["ids": ids])
    }
}
