/*
 * Gives types to the numbers that GL hands to OpenGL, so that a value for one parameter can't slip
 * into another. GL passes them on unchanged as 32-bit integers, so each must equal OpenGL's own
 * constant.
 */
namespace Fablemarch.Desktop;

// Constants for the functions of GL, with their usual names.

enum BlendingFactor { Zero = 0, One = 1, OneMinusSrcAlpha = 0x0303, DstAlpha = 0x0304, OneMinusDstAlpha = 0x0305,
    ConstantAlpha = 0x8003, OneMinusConstantAlpha = 0x8004 }

enum BlitFramebufferFilter { Nearest = 0x2600, Linear = 0x2601 }

enum BufferTarget { ArrayBuffer = 0x8892, ElementArrayBuffer = 0x8893 }

enum BufferUsage { StreamDraw = 0x88E0, StaticDraw = 0x88E4 }

/// <summary>
/// The bits can be combined to clear or copy both buffers at once: 0x0100 | 0x4000 is 0x4100.
/// </summary>
[Flags]
enum ClearBufferMask { DepthBufferBit = 0x0100, ColorBufferBit = 0x4000 }

enum DepthFunction { Less = 0x0201, Lequal = 0x0203 }

/// <summary>
/// Must match the index buffer: an index takes 2 bytes as UnsignedShort and 4 as UnsignedInt.
/// </summary>
enum DrawElementsType { UnsignedShort = 0x1403, UnsignedInt = 0x1405 }

enum EnableCap { CullFace = 0x0B44, DepthTest = 0x0B71, Blend = 0x0BE2, ScissorTest = 0x0C11 }

enum FramebufferAttachment { ColorAttachment0 = 0x8CE0, DepthAttachment = 0x8D00 }

enum FramebufferTarget { ReadFramebuffer = 0x8CA8, DrawFramebuffer = 0x8CA9, Framebuffer = 0x8D40 }

enum InternalFormat { Rgba8 = 0x8058, DepthComponent24 = 0x81A6 }

enum PixelFormat { Rgb = 0x1907, Rgba = 0x1908 }

enum PixelStoreParameter { PackAlignment = 0x0D05 }

enum PixelType { UnsignedByte = 0x1401 }

enum PrimitiveType { Triangles = 4, TriangleStrip = 5 }

enum ProgramParameterName { LinkStatus = 0x8B82, ActiveUniforms = 0x8B86 }

enum RenderbufferTarget { Renderbuffer = 0x8D41 }

enum ShaderParameterName { CompileStatus = 0x8B81 }

enum ShaderType { FragmentShader = 0x8B30, VertexShader = 0x8B31 }

/// <summary>
/// TextureMaxLevel is the number of the last mipmap, counted from 0, so a texture with five sizes
/// needs 4.
/// </summary>
enum TextureParameterName { TextureMagFilter = 0x2800, TextureMinFilter = 0x2801, TextureWrapS = 0x2802,
    TextureWrapT = 0x2803, TextureMaxLevel = 0x813D }

enum TextureTarget { Texture2D = 0x0DE1, Texture2DArray = 0x8C1A }

enum VertexAttribPointerType { Byte = 0x1400, UnsignedByte = 0x1401, Short = 0x1402, Float = 0x1406 }
